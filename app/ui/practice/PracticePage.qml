import QtQuick
import Quelta.Practice

FocusScope {
    id: page
    required property PracticeSession model
    readonly property var word: model.state.current

    SessionHeader {
        id: header
        title: Tr.words.randomPractice
        back: true
        position: page.model.state.total ? page.model.state.position : -1
        total: page.model.state.total
        QueltaButton {
            objectName: "practice-report-data"
            visible: page.word && page.model.state.revealed
            kind: QueltaButton.GhostCompact
            text: Tr.dataError.action
            icon.name: "flag"
            icon.color: Theme.mutedForeground
            onClicked: page.model.reportData()
        }
    }
    AsyncView {
        anchors { left: parent.left; right: parent.right; top: header.bottom; bottom: parent.bottom }
        focus: true
        of: page.model
        empty: !page.word
        emptyState: PracticeEnd { anchors.fill: parent; model: page.model }

        Rectangle {
            id: frame
            anchors { top: parent.top; topMargin: 24; bottom: parent.bottom; bottomMargin: 24; horizontalCenter: parent.horizontalCenter }
            width: Math.min(parent.width, Theme.measure) - 40
            radius: 16
            color: Theme.cardSurface
            border { width: 1; color: Theme.outline }
            Shadow { radius: 16; blur: 16; strength: 0.08 }
            CardNavFrame {
                anchors { fill: parent; bottomMargin: actions.height }
                hasPrevious: page.model.state.index > 0
                hasNext: page.model.state.isReviewingAnswered
                onPrevious: page.model.goBack()
                onNext: page.model.goForward()
                StudyCard {
                    anchors.fill: parent
                    tapKey: "practice-card"
                    wordId: page.word?.id ?? ""
                    term: page.word?.term ?? ""
                    reading: page.word?.reading ?? ""
                    meaning: page.word?.meaning ?? ""
                    notes: page.word?.notes ?? ""
                    examples: page.model.state.currentExamples
                    revealed: page.model.state.revealed
                    showWritingPractice: true
                    onTapped: page.model.toggleReveal()
                }
            }
            SessionBottomBar {
                id: actions
                anchors.bottom: parent.bottom
                ActionPair {
                    secondary: QueltaButton { objectName: "practice-master"; kind: QueltaButton.Outline; text: Tr.wordDetail.markMastered; onClicked: page.model.master() }
                    primary: QueltaButton { objectName: "practice-advance"; focus: true; text: Tr.common.next; onClicked: page.model.advance() }
                }
            }
        }
    }
}
