import Quelta.Kit
import QtQuick
import Quelta.Texts

/// A yes-or-no question. Unless it is a calm one something may be lost by a yes, so that Enter
/// means no.
QueltaDialog {
    id: dialog
    property string message
    property string confirmLabel
    property string cancelLabel: Tr.common.cancel
    property string confirmKey: "quelta-confirm-accept"
    property bool destructive: false
    property bool calm: false

    iconName: "triangle-alert"
    iconColor: calm ? Theme.accent : Theme.error
    cancelButton { text: cancelLabel; objectName: "quelta-confirm-cancel"; focus: !dialog.calm }
    confirmButton {
        text: confirmLabel
        objectName: confirmKey
        focus: dialog.calm
        kind: destructive ? QueltaButton.Destructive : QueltaButton.Primary
    }
    Paragraph {
        horizontalAlignment: Text.AlignHCenter
        leading: 1.5
        text: dialog.message
        color: Theme.mutedForeground
    }
}
