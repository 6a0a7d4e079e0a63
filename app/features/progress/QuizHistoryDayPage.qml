pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Progress

/// Replay of a past quiz with its report.
QueltaPage {
    id: page
    required property QuizHistoryDay model
    readonly property bool known: model.status === ViewModel.Ready && model.state.total > 0

    title: model.date
    footer: [
        CtaBar {
            visible: page.known && page.model.state.current
            primary: QueltaButton {
                objectName: "quiz-history-go-to-report"
                text: Tr.quizHistory.goToReport
                onClicked: page.model.showReport()
            }
            secondary: QuizListenButton { compact: true; replay: page.model.state.listenReplay }
        },
        CtaBar {
            visible: page.known && !page.model.state.current
            measure: Theme.forText(480)
            primary: QuizListenButton { primary: true; replay: page.model.state.listenReplay }
            secondary: QueltaButton {
                id: ask
                objectName: "quiz-result-ask-ai"
                kind: QueltaButton.Outline
                icon.name: "sparkles"
                text: Tr.quiz.report.askAi
                onClicked: AskAi.ask(ask, page.model.handoff)
            }
        }
    ]
    AsyncView {
        anchors.fill: parent
        of: page.model
        empty: !page.model.state.total
        emptyState: QueltaEmptyState {
            objectName: "quiz-history-nothing"
            anchors.fill: parent
            large: true
            iconName: "history"
            title: Tr.quizHistory.replayEmpty
        }
        skeleton: Skeleton {
            width: Math.min(parent.width, Theme.measure) - 40
            anchors.horizontalCenter: parent.horizontalCenter
            Row {
                spacing: 12
                Repeater {
                    model: [40, 80, 56]
                    SkeletonBone {
                        required property int modelData
                        width: modelData
                        height: 24
                        radius: 4
                    }
                }
            }
            SkeletonBone { y: 36; height: 208; radius: 16 }
        }
        QuizHistoryReplay {
            visible: page.model.state.current
            anchors.fill: parent
            focus: visible
            model: page.model
        }
        ScrollColumn {
            objectName: "quiz-history-report"
            visible: !page.model.state.current
            anchors.fill: parent
            focus: visible
            measure: Theme.forText(480) + 40
            topPadding: 8
            bottomPadding: 24
            spacing: 20

            QuizStatsPanel {
                stats: page.model.state.report
                subtitle: Tr.quizHistory.reportSubtitle(page.model.state.total)
            }
            QueltaButton {
                objectName: "quiz-history-practice-start"
                visible: page.model.state.missedCount
                width: parent.width
                kind: QueltaButton.Outline
                icon.name: "dumbbell"
                text: Tr.quizHistory.retryMissed(page.model.state.missedCount)
                onClicked: page.model.practise()
            }
        }
    }
}
