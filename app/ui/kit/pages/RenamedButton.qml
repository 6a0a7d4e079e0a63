import Quelta.Kit
import QtQuick

/// Says the new text of a button that keeps the focus, which screen readers don't. Not if its
/// accessible name stays the same, as that of a toggle, whose state they say.
Announcement {
    id: change
    readonly property Pressable button: Window.activeFocusItem as Pressable
    property Pressable last
    property string known
    property bool hasText
    onButtonChanged: {
        // disabled while it works, it gets the focus back
        if (!button && last && !last.enabled) return
        if (button && button === last) return Qt.callLater(tell)
        last = button
        text = ""
        learn()
    }
    /// The focus says it.
    function learn(): void {
        known = nameNow()
        hasText = button && button.text
    }
    /// Empty for a button that is being destroyed, which may still get the focus.
    function nameNow(): string { return button?.Accessible?.name ?? "" }
    /// Not if it has only changed for a moment.
    function tell(): void {
        const name = nameNow()
        if (!name || name === known) return
        known = name
        text = button.text
    }
    Connections {
        target: change.button
        function onTextChanged() {
            if (change.hasText) Qt.callLater(change.tell)
            else change.learn()        // its first text arrives just after the focus
        }
    }
}
