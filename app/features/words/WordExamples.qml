pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words

/// Example sentences of a word, or a button to request some.
WordSection {
    id: section
    required property EntryContent model
    readonly property entryContentState entry: model.state
    readonly property bool loading: model.status === ViewModel.Loading
        || model.beingReplaced
        || entry.selected !== entry.loaded
    readonly property bool failed: model.status === ViewModel.Failed
    property dictionaryEntrySiblingResponse none
    readonly property dictionaryEntrySiblingResponse sibling: entry.siblings[entry.selected]
        ?? none
    readonly property bool requested: sibling.exampleRequested
    signal retried()

    TourAnchor.identifier: "word-detail.examples"
    title: Tr.wordDetail.examples
    titleAt: 18
    MissingRow {
        visible: section.loading
        objectName: "missing-content-loading"
        loading: true
        text: Tr.wordDetail.contentLoading
    }
    MissingRow {
        visible: !section.loading && section.failed
        objectName: "missing-content-failed"
        text: Tr.wordDetail.contentLoadFailed
        QueltaButton {
            objectName: "missing-content-retry-button"
            kind: QueltaButton.Chip
            text: Tr.wordDetail.contentLoadRetry
            onClicked: { section.model.refresh(); section.retried() }
        }
    }
    MissingRow {
        visible: !section.loading && !section.failed && !section.entry.examples.length
        objectName: section.requested ? "missing-content-requested" : "missing-content-requestable"
        text: section.requested ? Tr.wordDetail.contentRequested : Tr.wordDetail.noExamplesYet
        QueltaButton {
            objectName: "missing-content-request-button"
            visible: !section.requested
            kind: QueltaButton.Chip
            text: Tr.wordDetail.requestExampleContent
            busy: section.model.busy
            onClicked: section.model.requestExamples()
        }
    }
    Repeater {
        model: section.loading || section.failed ? [] : section.entry.examples
        WordExampleCard {
            required property wordExampleResponse modelData
            text: modelData.sentenceJa
            reading: modelData.sentenceReading ?? ""
            meaning: modelData.sentenceMeaning ?? ""
        }
    }
}
