import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Dialog with a text field.
QueltaDialog {
    id: dialog
    property alias hint: field.placeholderText
    property alias maximumLength: field.maximumLength
    property alias fieldKey: field.objectName
    property string initialValue
    property string confirmLabel
    property string confirmKey
    property string cancelKey: "quelta-prompt-cancel"
    /// Trimmed, never empty.
    signal answered(string text)

    cancelButton { text: Tr.common.cancel; objectName: cancelKey }
    confirmButton { text: confirmLabel; objectName: confirmKey; enabled: field.typed.trim() }
    onAccepted: {
        const text = field.text.trim()
        if (text) answered(text)
    }
    Component.onCompleted: {
        field.text = initialValue
        field.selectAll()
    }
    QueltaField {
        id: field
        width: parent.width
        focus: true
        Accessible.name: dialog.title
        onAccepted: dialog.accepted()
    }
    Gap { height: 4 }
    Label {
        anchors.right: parent.right
        text: field.typed.length + "/" + field.maximumLength
        font: Theme.labelLarge
        color: Theme.mutedForeground
    }
}
