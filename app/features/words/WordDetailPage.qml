pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words

QueltaPage {
    id: page
    required property WordDetail model
    readonly property bool known: model.state.word.id && model.status !== ViewModel.Failed
    // mastering a word turns to the next one, which must not happen behind a sheet
    readonly property bool steady: !model.busy
    property bool editing: false

    title: editing ? Tr.words.editWord : Tr.wordDetail.title
    actions: [
        AskAiButton {
            objectName: "word-detail-ask-ai"
            TourAnchor.identifier: "word-detail.ask-ai"
            visible: !page.editing
            handoff: page.known ? page.model.handoff : null
            notReadyText: Tr.wordDetail.askAiNotReady
        },
        QueltaButton {
            objectName: "word-detail-report-data"
            TourAnchor.identifier: "word-detail.report"
            visible: page.known && !page.editing
            kind: QueltaButton.Ghost
            text: Tr.dataError.action
            icon.name: "flag"
            icon.width: 20
            enabled: page.steady
            onClicked: Reports.reportEntry(
                page.model.state.word.dictionaryEntryId, ["meaning", "example", "reading"]
            )
        },
        QueltaButton {
            objectName: "word-edit-button"
            TourAnchor.identifier: "word-detail.edit"
            visible: page.known && page.model.state.owned && !page.editing
            kind: QueltaButton.Ghost
            text: Tr.common.edit
            icon.name: "pencil"
            icon.width: 20
            enabled: page.steady
            onClicked: page.editing = true
        }
    ]
    footer: CtaBar {
        tourAnchorId: "word-detail.cta"
        visible: !page.editing
        primary: QueltaButton {
            id: master
            objectName: "word-mastered-button"
            subject: `${page.model.state.word.id} ${page.model.state.word.mastered}`
            icon.name: page.model.state.word.mastered ? "book-open" : "graduation-cap"
            text: page.model.state.word.mastered
                ? Tr.wordDetail.unmarkMastered
                : Tr.wordDetail.markMastered
            enabled: page.known && body.ownEntry
            busy: page.model.busy
            onClicked: page.model.toggleMastered()
        }
        secondary: QueltaButton {
            objectName: "word-detail-add-wordbook-button"
            kind: QueltaButton.Outline
            icon.name: "library-big"
            text: Tr.wordDetail.addToWordbook
            // it would add the word, not the reading that is shown
            enabled: body.ownEntry && page.steady
            onClicked: page.model.addToWordbook()
        }
    }

    // Another tab was open meanwhile: a careless Space must not master the word.
    Connections {
        target: Nav
        function onReturned(): void { if (master.activeFocus) content.forceActiveFocus() }
    }
    AsyncView {
        id: content
        anchors.fill: parent
        visible: !page.editing
        of: page.model
        changesElsewhere: true
        skeleton: WordDetailSkeleton { }
        WordDetailBody { id: body; anchors.fill: parent; model: page.model; focus: true }
    }
    LazyLoader {
        anchors.fill: parent
        needed: page.editing
        WordEditor { model: page.model; onDone: page.editing = false }
    }
}
