import QtQuick
import Quelta.Wordbooks

/// Asks for the name of the copy.
QueltaSheet {
    id: sheet
    property string name
    property string description
    function submit() {
        if (nameField.typed.trim()) Nav.pop({
            name: nameField.text.trim(),
            description: descriptionField.text.trim()
        })
    }

    title: Tr.wordbooks.copyToMine
    tall: true
    spacing: 16
    onRejected: Nav.pop()
    AuthTextField {
        id: nameField
        fieldKey: "import-copy-name-input"
        focus: true
        movesOn: true
        label: Tr.wordbooks.name
        hint: Tr.wordbooks.namePlaceholder
        text: sheet.name
    }
    AuthTextField {
        id: descriptionField
        fieldKey: "import-copy-description-input"
        label: Tr.wordbooks.description
        hint: Tr.wordbooks.descriptionPlaceholder
        text: sheet.description
        onSubmitted: sheet.submit()
    }
    Paragraph {
        text: Tr.wordbooks.copyKeepsOwn
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "import-copy-submit"
            text: Tr.common.save
            enabled: nameField.typed.trim()
            onClicked: sheet.submit()
        }
        secondary: QueltaButton {
            objectName: "import-copy-cancel-button"
            kind: QueltaButton.Outline
            text: Tr.common.cancel
            onClicked: Nav.pop()
        }
    }
}
