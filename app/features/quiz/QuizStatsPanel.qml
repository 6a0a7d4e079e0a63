import QtQuick
import Quelta.Quiz

/// Results of a day with a short comment.
Column {
    id: panel
    required property quizSessionReportStats stats
    property int streak
    property string subtitle

    readonly property int grade: stats.accuracy === 100 ? 0
        : stats.accuracy >= 50 ? 1
        : stats.accuracy >= 30 ? 2
        : 3
    readonly property string praise: [
        Tr.quiz.report.perfect, Tr.quiz.report.great, Tr.quiz.report.steady,
        Tr.quiz.report.needsPractice
    ][grade]
    readonly property var ratings: [
        ...given(Tr.quiz.again, stats.againCount, Theme.error),
        ...given(Tr.quiz.hard, stats.hardCount, Theme.warning),
        ...given(Tr.quiz.good, stats.goodCount, Theme.primary),
        ...given(Tr.quiz.easy, stats.easyCount, Theme.success)
    ]
    /// A rating in a list, which is empty if no card got it.
    function given(label: string, count: int, colour: color): var {
        return count > 0 ? [{ label, count, colour }] : []
    }

    width: parent ? parent.width : implicitWidth
    spacing: 12

    Announcement {
        text: Array.of(
            panel.praise, panel.subtitle,
            Tr.quiz.report.accuracy + " " + panel.stats.accuracy + "%"
        ).filter(part => part).join("\n")
    }
    Item {
        width: parent.width
        height: head.height + 12
        Rectangle {
            id: head
            width: parent.width
            height: Math.max(168, words.height + 48)
            radius: 12
            color: Theme.fade(Theme.accent, Theme.dark ? 0.12 : 0.08)
            Column {
                id: words
                anchors.centerIn: parent
                width: parent.width - 40
                Icon {
                    anchors.horizontalCenter: parent.horizontalCenter
                    name: ["trophy", "party-popper", "trending-up", "dumbbell"][panel.grade]
                    size: 48
                    color: Theme.accent
                }
                Gap { height: 16 }
                Paragraph {
                    objectName: "quiz-report-feedback"
                    horizontalAlignment: Text.AlignHCenter
                    text: panel.praise
                    font: Theme.headlineSmall
                }
                Gap { visible: panel.subtitle; height: 4 }
                Paragraph {
                    visible: text
                    horizontalAlignment: Text.AlignHCenter
                    text: panel.subtitle
                    color: Theme.mutedForeground
                }
            }
        }
    }
    QuizReportRow {
        objectName: "quiz-report-reviewed"
        iconName: "rotate-ccw"
        text: Tr.quiz.report.cardsReviewed
        value: panel.stats.reviewCount
    }
    QuizReportRow {
        objectName: "quiz-report-new"
        iconName: "sprout"
        text: Tr.quiz.report.newCards
        value: panel.stats.newCount
    }
    QuizReportRow {
        objectName: "quiz-report-accuracy"
        iconName: "gauge"
        text: Tr.quiz.report.accuracy
        value: panel.stats.accuracy + "%"
        opens: panel.ratings.length > 1
        lineKey: "quiz-report-accuracy-value"
        QuizRatingShares { ratings: panel.ratings }
    }
    QuizReportRow {
        objectName: "quiz-report-mastered"
        visible: panel.stats.masteredInSessionCount > 0
        iconName: "award"
        text: Tr.quiz.masteredInSession(panel.stats.masteredInSessionCount)
    }
    QuizReportRow {
        objectName: "quiz-report-streak"
        visible: panel.streak > 0
        iconName: "flame"
        text: Tr.quiz.report.streak
        value: Tr.quiz.report.streakDays(panel.streak)
    }
}
