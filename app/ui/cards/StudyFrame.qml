import QtQuick
import Quelta.Cards

/// A card and the buttons below it in one frame, which stays as it is whatever the buttons say.
FocusScope {
    id: frame
    property alias hasPrevious: ways.hasPrevious
    property alias hasNext: ways.hasNext
    property alias hasWays: ways.shown      // to the other cards
    property real more: 0               // what a message adds to the height of the buttons
    /// Leads on from here, so it has the focus: a whole session needs no more than Space and the
    /// arrows.
    property Item lead
    property Item below                 // what the arrow down leads to from the card
    default property alias card: ways.content
    property alias buttons: keys.data
    signal previous()
    signal next()

    // a line, a gap of 8 and a button
    readonly property real keyHeight: 52 + Math.max(16, Theme.bodySmall.pixelSize * 1.2)
    readonly property Item focused: Window.activeFocusItem
    onFocusedChanged: if (focused === frame) lost.start()
    Timer { id: lost; interval: 0; onTriggered: frame.follow() }     // what had the focus is gone
    onLeadChanged: if (!ways.stepping) follow()
    function follow(): void {
        if (!lead) return
        if (activeFocus) lead.forceActiveFocus()
        else lead.focus = true
    }

    Rectangle {
        anchors.centerIn: parent
        width: Math.min(frame.width, Theme.measure) - 40
        height: Math.min(frame.height - 48, frame.Window.width < 1280 ? Infinity : 660)
        radius: 16
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { radius: 16; blur: 16; strength: 0.08 }

        CardNavFrame {
            id: ways
            lead: frame.lead
            width: parent.width
            height: parent.height - (1 + 20 + frame.keyHeight + 16)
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
            x: 1
            anchors.bottom: parent.bottom
            width: parent.width - 2
            Keys.onUpPressed: ways.enter()
            Item { id: keys; width: parent.width; height: frame.keyHeight + frame.more }
        }
    }
}
