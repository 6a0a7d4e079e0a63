import Quelta.Kit

ConfirmDialog {
    property var model
    onAccepted: Nav.pop(true)
    onRejected: Nav.pop(false)
}
