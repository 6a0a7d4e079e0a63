import Quelta.Kit

ConfirmDialog {
    property bool calm: false
    property var model
    iconColor: calm ? Theme.accent : Theme.error
    onAccepted: Nav.pop(true)
    onRejected: Nav.pop(false)
}
