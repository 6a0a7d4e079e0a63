import QtQuick
import Quelta.Wordbooks

WordbookEditor {
    id: editor
    required property WordbookDetail wordbook

    focus: true
    title: Tr.wordbooks.editWordbook
    submitLabel: Tr.common.update
    actions: [
        QueltaButton {
            objectName: "wordbook-detail-delete-button"
            kind: QueltaButton.Ghost
            icon.name: "trash-2"
            text: Tr.common.delete
            busy: editor.model.busy
            onClicked: editor.model.remove()
        },
        QueltaButton {
            objectName: "wordbook-detail-cancel-edit-button"
            kind: QueltaButton.Ghost
            icon.name: "x"
            text: Tr.common.cancel
            onClicked: Nav.back()
        }
    ]
    BackHandler { onTaken: editor.wordbook.stopEditing() }
}
