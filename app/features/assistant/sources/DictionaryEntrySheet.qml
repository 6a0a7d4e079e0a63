pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// A dictionary entry cited by a reply, with examples.
QueltaSheet {
    id: sheet
    required property EntryExamples model
    readonly property dictionaryEvidence entry: model.state.entry

    objectName: "assistant-dictionary-entry-" + entry.dictionaryEntryId
    tall: true
    title: entry.reading && entry.reading !== entry.term
        ? entry.term + "（" + entry.reading + "）"
        : entry.term
    onRejected: Nav.pop()
    Paragraph {
        visible: sheet.entry.fromSavedWord
        bottomPadding: 8
        text: Tr.assistant.savedWordReading
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    Paragraph {
        visible: text
        leading: 1.6
        text: sheet.entry.meaning ?? ""
        font: Theme.bodyLarge
        color: Theme.accent
    }
    Paragraph {
        topPadding: 24
        bottomPadding: 12
        text: Tr.wordDetail.examples
        font: Theme.titleMedium
        Accessible.role: Accessible.Heading
    }
    AsyncView {
        width: parent.width
        height: stage === AsyncArea.Content ? sentences.height : 160
        of: sheet.model
        loadingLabel: Tr.assistant.dictionaryExamplesLoading
        Column {
            id: sentences
            width: parent.width
            spacing: 8
            Paragraph {
                visible: !sheet.model.state.examples.length
                text: Tr.wordDetail.noExamplesYet
                color: Theme.mutedForeground
            }
            Repeater {
                model: sheet.model.state.examples
                WordExampleCard {
                    required property wordExampleResponse modelData
                    required property int index
                    objectName: "assistant-dictionary-example-toggle-" + index
                    text: modelData.sentenceJa
                    reading: modelData.sentenceReading ?? ""
                    meaning: modelData.sentenceMeaning ?? ""
                    revealed: true
                }
            }
        }
    }
}
