import QtQuick
import Quelta.Quiz

/// Report at the end of the quiz, including ratings that couldn't be sent.
ScrollColumn {
    id: report
    required property quizSessionReportStats stats
    property int streak
    property string nextDay
    property int failedSaves
    property bool reloadRequired: false
    // finished and planned number of cards, if there weren't enough words
    property var shortDay: null
    property var wordbookIds: []       // to which the quiz is limited
    signal retried()

    measure: Theme.forText(480) + 40
    topPadding: 24
    bottomPadding: 24

    Rectangle {
        objectName: "quiz-report-failed-saves"
        visible: report.failedSaves > 0
        width: parent.width
        height: errorNote.height + 32
        radius: 12
        color: "transparent"
        border { width: 1; color: Theme.warning }
        Column {
            id: errorNote
            x: 16
            y: 16
            width: parent.width - 32
            Row {
                spacing: 8
                Icon {
                    anchors.verticalCenter: parent.verticalCenter
                    name: "triangle-alert"
                    color: Theme.warning
                }
                Label { text: Tr.quiz.savesFailed(report.failedSaves); font: Theme.button }
            }
            Gap { height: 6 }
            Paragraph {
                text: report.reloadRequired ? Tr.quiz.reviewSaveConflict : Tr.quiz.savesFailedDesc
                color: Theme.mutedForeground
                leading: 1.5
            }
            Gap { height: 12 }
            QueltaButton {
                objectName: "quiz-report-retry-saves"
                anchors.right: parent.right
                kind: QueltaButton.Outline
                text: report.reloadRequired ? Tr.quiz.reloadReview : Tr.quiz.retrySaves
                onClicked: report.retried()
            }
        }
    }
    Gap { visible: report.failedSaves > 0; height: 20 }
    QuizStatsPanel { stats: report.stats; streak: report.streak }
    Gap { height: 12 }
    QuizReportRow {
        objectName: "quiz-report-next"
        iconName: "clock"
        text: Tr.settings.quiz.dayStart
        value: report.nextDay
    }
    Column {
        visible: report.shortDay
        width: parent.width
        Gap { height: 28 }
        Paragraph {
            objectName: "quiz-report-short-day"
            horizontalAlignment: Text.AlignHCenter
            text: {
                if (!report.shortDay) return ""
                const { done, target } = report.shortDay
                return report.wordbookIds.length
                    ? Tr.quiz.report.shortScopedNote(done, target)
                    : Tr.quiz.report.shortDayNote(done, target)
            }
            color: Theme.mutedForeground
            leading: 1.5
        }
        Gap { height: 16 }
        QuizAddButton {
            objectName: "quiz-report-add-words"
            anchors.horizontalCenter: parent.horizontalCenter
            wordbookIds: report.wordbookIds
        }
    }
}
