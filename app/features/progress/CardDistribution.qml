import QtQuick
import Quelta.Progress

/// Distribution of the cards by state. New cards are listed separately.
Column {
    id: distribution
    required property quizStatsData stats
    readonly property int total: stats.learningCards + stats.reviewCards

    width: parent ? parent.width : implicitWidth
    spacing: 12

    NoData { visible: !distribution.total && !distribution.stats.newCards }
    RingChart {
        visible: distribution.total
        anchors.horizontalCenter: parent.horizontalCenter
        width: Theme.forText(148)  // the number must fit inside
        height: width
        values: [distribution.stats.learningCards, distribution.stats.reviewCards]
        colors: [Theme.chartPalette[1], Theme.chartPalette[2]]
        duration: Theme.appear
        Column {
            anchors.centerIn: parent
            Label {
                objectName: "quiz-stats-cards"
                anchors.horizontalCenter: parent.horizontalCenter
                text: distribution.total
                font: Theme.face(26, 700, -0.5)
            }
            Label {
                anchors.horizontalCenter: parent.horizontalCenter
                text: Tr.stats.cards
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
    }
    component State: ShareRow {
        property int total
        visible: total
        dotted: true
        part: count / Math.max(1, total)
        share: Math.round(part * 100) + "%"
    }
    Gap { visible: distribution.total; height: 4 }
    State {
        total: distribution.total
        text: Tr.stats.stateLearning
        color: Theme.chartPalette[1]
        count: distribution.stats.learningCards
    }
    State {
        total: distribution.total
        text: Tr.stats.stateReview
        color: Theme.chartPalette[2]
        count: distribution.stats.reviewCards
    }
    Swatch {
        objectName: "quiz-stats-pending"
        visible: distribution.stats.newCards
        color: Theme.chartPalette[0]
        text: Tr.stats.pendingNew(distribution.stats.newCards)
    }
}
