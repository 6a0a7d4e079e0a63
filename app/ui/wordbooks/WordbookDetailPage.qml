pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

FocusScope {
    id: page
    required property WordbookDetail model

    WordbookWords { anchors.fill: parent; model: page.model; focus: visible; visible: !page.model.form }
    Loader {
        anchors.fill: parent
        active: page.model.form
        focus: active
        sourceComponent: WordbookEditor {
            focus: true
            model: page.model.form
            title: Tr.wordbooks.editWordbook
            submitLabel: Tr.common.update
            actions: [
                QueltaButton { objectName: "wordbook-detail-delete-button"; kind: QueltaButton.Ghost; icon.name: "trash-2"; text: Tr.common.delete; busy: page.model.form?.busy ?? false; onClicked: page.model.form.remove() },
                QueltaButton { objectName: "wordbook-detail-cancel-edit-button"; kind: QueltaButton.Ghost; icon.name: "x"; text: Tr.common.cancel; onClicked: Nav.back() }
            ]
            BackStep { onTaken: page.model.stopEditing() }
        }
    }
}
