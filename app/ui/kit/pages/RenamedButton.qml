import Quelta.Kit
import QtQuick

/// Says the new text of a button that keeps the focus, which screen readers don't.
Announcement {
    id: change
    readonly property Pressable button: Window.activeFocusItem as Pressable
    onButtonChanged: text = ""         // the focus says it
    Connections {
        target: change.button
        function onTextChanged() { change.text = change.button.text }
    }
}
