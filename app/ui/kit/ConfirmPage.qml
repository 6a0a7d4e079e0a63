import Quelta.Kit

ConfirmDialog {
    property bool calm: false
    iconColor: calm ? Theme.accent : Theme.error
    onAccepted: Nav.pop(true)
    onRejected: Nav.pop(false)
}
