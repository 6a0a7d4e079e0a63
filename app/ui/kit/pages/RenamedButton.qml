import Quelta.Kit
import QtQuick

/// Says the new text of a button that keeps the focus, which screen readers don't. Not if its
/// accessible name stays the same, as that of a toggle, whose state they say.
Announcement {
    id: change
    readonly property Pressable button: Window.activeFocusItem as Pressable
    property string known
    onButtonChanged: {
        text = ""                      // the focus says it
        known = nameNow()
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
        function onTextChanged() { Qt.callLater(change.tell) }
    }
}
