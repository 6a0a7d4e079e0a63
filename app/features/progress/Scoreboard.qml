import QtQuick
import Quelta.Progress

/// Four key figures of the learner.
CardFrame {
    id: board
    required property quizStatsData stats

    width: parent ? parent.width : implicitWidth
    height: cells.height

    component ScoreCell: Item {
        id: cell
        property alias iconName: sign.name
        property alias ink: sign.color
        property string text
        property string label
        width: parent ? parent.width / 2 : implicitWidth
        height: 15 + figure.height + 4 + name.height + 18
        Accessible.role: Accessible.StaticText
        Accessible.name: label + " " + text
        Icon { id: sign; x: 20; anchors.verticalCenter: figure.verticalCenter; size: 20 }
        Label {
            id: figure
            x: 52
            y: 15
            text: cell.text
            font: Theme.face(24, 700, -0.5)
            Accessible.ignored: true
        }
        Label {
            id: name
            x: 52
            y: 15 + figure.height + 4
            width: cell.width - 72
            elide: Text.ElideRight
            text: cell.label
            font: Theme.bodySmall
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
    }
    Grid {
        id: cells
        width: parent.width
        columns: 2
        ScoreCell {
            objectName: "quiz-stats-total-reviewed"
            iconName: "rotate-ccw"
            ink: Theme.accent
            text: board.stats.totalReviewed
            label: Tr.stats.totalReviewed
        }
        ScoreCell {
            objectName: "quiz-stats-streak"
            iconName: "flame"
            ink: Theme.warning
            text: Tr.quiz.report.streakDays(board.stats.streakDays)
            label: Tr.stats.currentStreak
        }
        ScoreCell {
            objectName: "quiz-stats-mastered"
            iconName: "award"
            ink: Theme.warning
            text: board.stats.masteredCount
            label: Tr.stats.totalMastered
        }
        ScoreCell {
            objectName: "quiz-stats-accuracy"
            iconName: "gauge"
            ink: Theme.success
            text: board.stats.days.length ? board.stats.recentAccuracy + "%" : "–"
            label: Tr.stats.avgAccuracy
        }
    }
    Divider { x: 20; y: Math.round(board.height / 2); width: board.width - 40 }
    Divider {
        x: Math.round(board.width / 2)
        y: 20
        width: thickness
        height: board.height / 2 - 40
    }
    Divider {
        x: Math.round(board.width / 2)
        y: Math.round(board.height / 2) + 20
        width: thickness
        height: board.height / 2 - 40
    }
}
