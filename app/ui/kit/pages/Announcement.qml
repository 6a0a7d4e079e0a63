import QtQuick

/// A text that screen readers say when it changes.
Item {
    property string text
    width: 1
    height: 1
    visible: false
    onTextChanged: {
        visible = false                // said when it appears
        Qt.callLater(appear)           // once, after all parts of the text have changed
    }
    function appear(): void { visible = text }
    Accessible.role: Accessible.Notification
    Accessible.name: text
}
