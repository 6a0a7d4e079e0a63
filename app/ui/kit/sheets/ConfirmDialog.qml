import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Yes-or-no dialog. By default "no" has the focus, since a yes may be destructive.
QueltaDialog {
    id: dialog
    property string message
    property string confirmLabel
    property string cancelLabel: Tr.common.cancel
    property string confirmKey: "quelta-confirm-accept"
    property bool destructive: false
    property bool calm: false
    property bool typingCancels: false

    iconName: "triangle-alert"
    iconColor: calm ? Theme.accent : Theme.error
    Keys.onPressed: event => { if (typingCancels && !leaving && event.text > " ") rejected() }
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
