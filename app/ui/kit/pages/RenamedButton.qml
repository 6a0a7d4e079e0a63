import Quelta.Kit
import QtQuick

/// Says the new text of a button that keeps the focus, which screen readers don't.
Announcement {
    id: change
    readonly property Pressable button: Window.activeFocusItem as Pressable
    property string known
    onButtonChanged: {
        text = ""                      // the focus says it
        known = button?.text ?? ""
    }
    /// Not if it has only changed for a moment.
    function tell(): void { if (button && button.text !== known) text = known = button.text }
    Connections {
        target: change.button
        function onTextChanged() { Qt.callLater(change.tell) }
    }
}
