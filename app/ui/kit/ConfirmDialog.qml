import Quelta.Kit
import QtQuick
import Quelta.Texts

/// A yes-or-no question.
QueltaDialog {
    id: dialog
    property string message
    property string confirmLabel
    property string cancelLabel: Tr.common.cancel
    property string confirmKey: "quelta-confirm-accept"
    property bool destructive: false

    iconName: "triangle-alert"
    cancelButton { text: cancelLabel; objectName: "quelta-confirm-cancel"; focus: destructive }
    confirmButton { text: confirmLabel; objectName: confirmKey; focus: !destructive; kind: destructive ? QueltaButton.Destructive : QueltaButton.Primary }
    Paragraph { horizontalAlignment: Text.AlignHCenter; leading: 1.5; text: dialog.message; color: Theme.mutedForeground }
}
