import QtQuick
import Quelta.Practice

FocusScope {
    id: page
    required property PracticeSession model
    readonly property bool asks: model.state.current                        // there is a card
    property wordResponse none
    readonly property wordResponse word: model.state.current ?? none

    SessionHeader {
        id: header
        title: Tr.words.randomPractice
        back: true
        position: page.model.state.total ? page.model.state.position : -1
        total: page.model.state.total
        QueltaButton {
            objectName: "practice-report-data"
            visible: page.asks && page.model.state.revealed
            kind: QueltaButton.GhostCompact
            size: 24
            text: Tr.dataError.action
            icon.name: "flag"
            icon.color: Theme.mutedForeground
            onClicked: Reports.reportEntry(
                page.word.dictionaryEntryId, ["meaning", "example", "reading"]
            )
        }
    }
    AsyncView {
        anchors {
            left: parent.left
            right: parent.right
            top: header.bottom
            bottom: parent.bottom
        }
        focus: true
        of: page.model

        PracticeEnd { visible: !page.asks; anchors.fill: parent; focus: visible; model: page.model }
        StudyFrame {
            visible: page.asks
            anchors.fill: parent
            focus: visible
            hasPrevious: page.model.state.index > 0
            hasNext: page.model.state.isReviewingAnswered
            cardId: page.word.id
            lead: page.model.state.revealed ? ways.primary : card.ground
            below: ways.primary
            scrolled: card
            onPrevious: page.model.goBack()
            onNext: page.model.goForward()
            StudyCard {
                id: card
                anchors.fill: parent
                tapKey: "practice-card"
                wordId: page.word.id
                term: page.word.term
                reading: page.word.reading
                meaning: page.word.meaning
                notes: page.word.notes ?? ""
                hasTwin: page.model.state.currentHasTwin
                examples: page.model.state.currentExamples
                revealed: page.model.state.revealed
                showWritingPractice: true
                onTapped: page.model.toggleReveal()
            }
            buttons: ActionPair {
                id: ways
                anchors.verticalCenter: parent.verticalCenter
                secondary: QueltaButton {
                    objectName: "practice-master"
                    subject: page.word.id
                    kind: QueltaButton.Outline
                    text: Tr.wordDetail.markMastered
                    onClicked: page.model.master()
                }
                primary: QueltaButton {
                    objectName: "practice-advance"
                    subject: page.word.id
                    repeats: true
                    text: Tr.common.next
                    // focused after the card is flipped, so screen readers announce the answer
                    Accessible.description: page.model.state.revealed ? card.answer : ""
                    onClicked: page.model.advance()
                }
            }
        }
    }
}
