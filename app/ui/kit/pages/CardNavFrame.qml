pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick
import Quelta.Texts

/// A card with buttons for the previous and next one.
Item {
    id: frame
    property bool shown: true
    property bool hasPrevious: false
    property bool hasNext: false
    /// Gets the focus back when the page is visible again.
    property Item lead
    default property alias content: body.data
    signal previous()
    signal next()
    // the user navigates by keyboard
    readonly property bool stepping: before.activeFocus || after.activeFocus

    /// Moves the focus into the card.
    function enter(): void { body.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason) }
    function step(way: var): void { if (way.enabled) way.forceActiveFocus(Qt.TabFocusReason) }

    Connections { target: Nav; function onReturned(): void { frame.resume() } }
    function resume(): void {
        if (visible && lead && Window.activeFocusItem instanceof Pressable) lead.forceActiveFocus()
    }

    component Chevron: QueltaButton {
        visible: frame.shown
        y: Math.round((frame.height - 80 - height) / 2)
        kind: QueltaButton.GhostCompact
        icon.width: 20
        icon.color: Theme.mutedForeground
        repeats: true
    }
    Keys.onLeftPressed: step(before)
    Keys.onRightPressed: step(after)
    Item { id: body; anchors.fill: parent }
    // a click on a disabled button doesn't flip the card
    component Still: MouseArea { visible: frame.shown }
    Still { anchors.fill: before }
    Still { anchors.fill: after }
    Chevron {
        id: before
        objectName: "quiz-prev-card"
        x: 4
        icon.name: "chevron-left"
        text: Tr.quiz.previousCard
        enabled: frame.hasPrevious
        onClicked: frame.previous()
        Keys.onRightPressed: frame.enter()
    }
    Chevron {
        id: after
        objectName: "quiz-next-card"
        x: frame.width - width - 4
        icon.name: "chevron-right"
        text: Tr.quiz.nextCard
        enabled: frame.hasNext
        onClicked: frame.next()
        Keys.onLeftPressed: frame.enter()
    }
}
