import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Picker for a time of day, from 00:00 to 23:59.
QueltaDialog {
    id: dialog
    property alias hour: hours.currentIndex
    property alias minute: minutes.currentIndex

    cancelButton { text: Tr.common.cancel; objectName: "time-picker-cancel" }
    confirmButton { text: Tr.common.confirm; objectName: "time-picker-confirm" }
    onAccepted: Nav.pop({ hour, minute })
    onRejected: Nav.pop()
    Keys.onReturnPressed: accepted()
    Keys.onEnterPressed: accepted()

    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 12
        NumberWheel {
            id: hours
            objectName: "time-picker-hour"
            focus: true
            model: 24
            onTyped: minutes.forceActiveFocus(Qt.TabFocusReason)
            KeyNavigation.right: minutes
            Accessible.name: Tr.common.hour
        }
        Label { anchors.verticalCenter: parent.verticalCenter; text: ":"; font: Theme.titleLarge }
        NumberWheel {
            id: minutes
            objectName: "time-picker-minute"
            model: 60
            KeyNavigation.left: hours
            Accessible.name: Tr.common.minute
        }
    }
}
