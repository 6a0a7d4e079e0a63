import QtQuick
import Quelta.Cards

/// A card with its buttons. Their height is constant, whatever their texts.
FocusScope {
    id: frame
    property alias hasPrevious: ways.hasPrevious
    property alias hasNext: ways.hasNext
    property alias hasWays: ways.shown      // navigation to the other cards
    property real more: 0               // additional height for a message
    /// The main action. Gets the focus, so that a whole session needs only Space and the arrow
    /// keys.
    property Item lead
    property string cardId              // changes with the card
    property Item below                 // target of the down arrow from the card
    property ScrollArea scrolled        // text of the card, which the buttons scroll too
    default property alias card: ways.content
    property alias buttons: keys.data
    signal previous()
    signal next()

    Keys.onPressed: event => { if (scrolled) scrolled.turn(event) }

    // An arrow keeps the focus, so that nobody would hear of the card it shows.
    readonly property CardGround question: lead as CardGround
    readonly property string answer: lead?.Accessible.description ?? ""
    readonly property string told: question?.text ?? answer
    onToldChanged: if (ways.stepping) shown.text = told
    Announcement { id: shown }
    Connections { target: ways; function onSteppingChanged() { shown.text = "" } }

    // less space around the card, and none for buttons that come later
    readonly property bool low: Theme.isLow(height)
    // line, spacing of 8, and button
    readonly property real keyHeight: Math.ceil(Theme.bodySmall.pixelSize * 1.2) + 8
        + Math.max(44, Math.ceil(Theme.button.pixelSize * 1.2) + 16)
    readonly property Item focused: Window.activeFocusItem
    // the focused item was destroyed or hidden
    readonly property bool isLost: visible
        && (focused === frame || activeFocus && focused && !focused.visible)
    // after a click elsewhere, Space and Enter still continue the session
    readonly property ButtonBase clicked: focused as ButtonBase
    readonly property bool isAside: activeFocus && clicked && clicked !== lead
        && clicked.focusReason === Qt.MouseFocusReason && !clicked.pressed
    Timer { running: frame.isLost || frame.isAside; interval: 0; onTriggered: frame.follow() }
    onLeadChanged: if (!ways.stepping) follow()
    onCardIdChanged: if (!ways.stepping) follow()
    function follow(): void {
        if (!lead) return
        if (activeFocus) lead.forceActiveFocus()
        else lead.focus = true
    }
    /// From one button to the next.
    function step(forward: bool): void {
        const next = focused.nextItemInFocusChain(forward)
        let place = next
        while (place && place !== keys) place = place.parent
        if (place) next.forceActiveFocus(Qt.TabFocusReason)
    }

    Rectangle {
        anchors.centerIn: parent
        width: Math.min(frame.width, Theme.measure) - 40
        height: Math.min(
            frame.height - (frame.low ? 16 : 48), frame.Window.width < 1280 ? Infinity : 660
        )
        radius: 16
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { radius: 16; blur: 16; strength: 0.08 }

        CardNavFrame {
            id: ways
            lead: frame.lead
            width: parent.width
            height: parent.height - (bar.visible || !frame.low ? bar.height - frame.more : 0)
            Keys.onDownPressed: if (frame.below) frame.below.forceActiveFocus(Qt.TabFocusReason)
            onPrevious: frame.previous()
            onNext: frame.next()
        }
        Rectangle {
            visible: frame.more
            x: 1
            y: bar.y
            width: bar.width
            height: frame.more
            color: Theme.cardSurface
        }
        SessionBottomBar {
            id: bar
            visible: frame.below
            low: frame.low
            x: 1
            anchors.bottom: parent.bottom
            width: parent.width - 2
            Keys.onUpPressed: ways.enter()
            Keys.onLeftPressed: frame.step(false)
            Keys.onRightPressed: frame.step(true)
            Item { id: keys; width: parent.width; height: frame.keyHeight + frame.more }
        }
    }
}
