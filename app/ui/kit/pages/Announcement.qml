import QtQuick

/// A text that screen readers say when it appears or changes.
Item {
    property string text
    readonly property string said: parent?.visible ? text : ""
    property string lastSaid        // a screen reader may ask for it later
    width: 1
    height: 1
    visible: false
    onSaidChanged: {
        visible = false                // said when it appears
        Qt.callLater(appear)           // once, after all that belongs together has changed
    }
    function appear(): void {
        if (said) lastSaid = said
        visible = said
    }
    Accessible.role: Accessible.Notification
    Accessible.name: lastSaid
}
