pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Reports

/// Sheet for a short report to the developers.
QueltaSheet {
    id: sheet
    property reportQuestion question
    property int choice: question.choiceNeeded && question.choices.length === 1 ? 0 : -1
    signal submitted(int choice, string text)
    /// Gives the keys to what the learner has missed.
    function ask(missing: int): void {
        if (missing === ReportForm.Note) note.forceActiveFocus()
        if (missing === ReportForm.Choice)
            choices.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
    }

    tall: true
    unsaved: note.text.trim() !== question.initialNote.trim()
    Accessible.name: question.title

    Paragraph {
        text: sheet.question.title
        font: Theme.titleLarge
        Accessible.role: Accessible.Heading
    }
    Gap { height: 8 }
    Paragraph { leading: 1.5; text: sheet.question.description; color: Theme.mutedForeground }
    Gap { height: 20 }
    Paragraph {
        visible: sheet.question.choiceLabel
        bottomPadding: 4
        text: sheet.question.choiceLabel
        font: Theme.bodySmall
    }
    OptionChips {
        id: choices
        objectName: sheet.question.choiceKey
        visible: sheet.question.choices.length
        bottomPadding: 20
        enabled: !sheet.saving
        canDeselect: !sheet.question.choiceNeeded
        options: Array.from(sheet.question.choices).map((label, value) => ({
            value, label, key: sheet.question.choiceKey + "-" + value
        }))
        value: sheet.choice
        onPicked: value => sheet.choice = value
        onDeselected: sheet.choice = -1
    }
    QueltaTextArea {
        id: note
        objectName: sheet.question.keyPrefix + "-input"
        focus: true
        enabled: !sheet.saving
        hint: sheet.question.hint
        maximumLines: sheet.question.maximumLines
        maximumLength: sheet.question.maximumLength
        Component.onCompleted: {
            text = sheet.question.initialNote
            cursorPosition = text.length
        }
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: sheet.question.keyPrefix + "-send"
            text: sheet.question.submitLabel
            busy: sheet.saving
            onClicked: sheet.submitted(sheet.choice, note.text)
        }
        secondary: QueltaButton {
            objectName: sheet.question.keyPrefix + "-cancel"
            kind: QueltaButton.Outline
            text: Tr.common.cancel
            enabled: !sheet.saving
            onClicked: sheet.rejected()
        }
    }
}
