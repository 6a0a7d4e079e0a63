import QtQuick
import Quelta.Wordbooks

/// Editor for name, description and visibility of a wordbook.
QueltaPage {
    id: page
    required property WordbookForm model
    property string submitLabel
    readonly property wordbookResponse before: model.before
    readonly property bool isNew: before.id === ""
    property var tags: before.tags
    property bool shared: before.shared
    function submit() {
        if (name.typed.trim()) model.submit(name.text, description.text, shared, tags)
    }

    LeaveConfirmation {
        when: page.model.differs(name.typed, description.typed, page.shared, page.tags)
            || tagInput.pending
        saving: page.model.busy
    }
    ScrollColumn {
        anchors.fill: parent
        enabled: !page.model.busy
        measure: Theme.forText(480) + 40
        spacing: 16
        topPadding: 8
        bottomPadding: 24
        AuthTextField {
            id: name
            fieldKey: "wordbook-form-name-input"
            TourAnchor.identifier: "wordbook-form.name"
            focus: true
            movesOn: page.isNew
            onSubmitted: if (!movesOn) page.submit()
            label: Tr.wordbooks.name
            hint: Tr.wordbooks.namePlaceholder
            text: page.before.name
            refusal: page.model.state.nameTooLong
                ? Tr.wordForm.tooLong(page.model.state.nameTooLong)
                : ""
        }
        AuthTextField {
            id: description
            fieldKey: "wordbook-form-description-input"
            movesOn: page.isNew
            onSubmitted: if (!movesOn) page.submit()
            label: Tr.wordbooks.description
            hint: Tr.wordbooks.descriptionPlaceholder
            text: page.before.description ?? ""
            refusal: page.model.state.descriptionTooLong
                ? Tr.wordForm.tooLong(page.model.state.descriptionTooLong)
                : ""
        }
        Column {
            width: parent.width
            spacing: 8
            Paragraph { text: Tr.wordbooks.tags; font: Theme.bodySmall }
            TagInput {
                id: tagInput
                fieldKey: "wordbook-form-tags-input"
                name: Tr.wordbooks.tags
                hint: Tr.wordbooks.tagsPlaceholder
                tags: page.tags
                onEdited: tags => page.tags = tags
            }
        }
        QueltaToggleRow {
            id: share
            objectName: "wordbook-form-share-toggle"
            text: Tr.wordbooks.shareToggle
            description: page.before.shared && !page.shared ? Tr.wordbooks.deleteSharedMessage : ""
            Announcement { text: share.description }
            value: page.shared
            onSwitched: value => page.shared = value
        }
        Column {
            visible: !page.isNew
            width: parent.width
            spacing: 4
            Paragraph {
                objectName: "wordbook-form-import-count"
                visible: page.before.shared
                text: Tr.wordbooks.formImportCount(page.before.importCount)
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            Paragraph {
                objectName: "wordbook-form-created-at"
                text: Tr.wordDetail.createdAt + ": " + page.model.created
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
    }
    footer: CtaBar {
        measure: Theme.forText(480)
        primary: QueltaButton {
            objectName: "wordbook-form-submit"
            text: page.submitLabel
            enabled: name.typed.trim()
            busy: page.model.busy
            onClicked: page.submit()
        }
    }
}
