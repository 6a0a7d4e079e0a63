pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Progress

QueltaPage {
    id: page
    required property QuizStats model
    readonly property quizStatsData stats: model.state
    readonly property list<statsDay> days: stats.days

    function activityOf(day: statsDay): string {
        return Tr.stats.newCards + " " + day.newCount
            + "\n" + Tr.stats.reviewCards + " " + day.reviewCount
    }
    function scoreOf(day: statsDay): int { return day.score }

    title: Tr.stats.title
    AsyncView {
        anchors.fill: parent
        of: page.model
        changesElsewhere: true
        skeleton: Skeleton {
            width: Math.min(parent.width, Theme.measure) - 40
            anchors.horizontalCenter: parent.horizontalCenter
            Column {
                y: 8
                width: parent.width
                spacing: 16
                Repeater {
                    model: [168, 320, 290, 290]
                    SkeletonBone { required property int modelData; height: modelData; radius: 12 }
                }
            }
        }
        ScrollColumn {
            anchors.fill: parent
            focus: true
            topPadding: 8
            bottomPadding: 32
            spacing: 16

            Scoreboard { stats: page.stats }
            SectionCard {
                title: Tr.stats.dailyActivity
                subtitle: Tr.stats.last30Days
                spacing: 12
                NoData { visible: !page.days.length }
                TimeChart {
                    objectName: "quiz-stats-activity"
                    visible: page.days.length
                    Accessible.name: Tr.stats.dailyActivity
                    days: page.days
                    step: page.stats.activityStep
                    figures: Array.from(page.days, page.activityOf)
                    StackedBars {
                        anchors.fill: parent
                        colors: Theme.activityPalette
                        duration: Theme.appear
                        values: page.stats.activity
                    }
                }
                Row {
                    visible: page.days.length
                    anchors.horizontalCenter: parent.horizontalCenter
                    spacing: 20
                    Swatch { color: Theme.activityPalette[0]; text: Tr.stats.newCards }
                    Swatch { color: Theme.activityPalette[1]; text: Tr.stats.reviewCards }
                }
            }
            SectionCard {
                title: Tr.stats.accuracyTrend
                subtitle: Tr.stats.last30Days
                NoData { visible: !page.days.length }
                TimeChart {
                    id: trend
                    readonly property var scores: Array.from(page.days, page.scoreOf)
                    objectName: "quiz-stats-trend"
                    visible: page.days.length
                    Accessible.name: Tr.stats.accuracyTrend
                    days: page.days
                    unit: "%"
                    margin: 6
                    figures: scores.map(score => score + "%")
                    TrendLine {
                        anchors.fill: parent
                        margin: 6
                        colors: [Theme.chartPalette[1], Theme.cardSurface]
                        duration: Theme.appear
                        values: trend.scores.map(score => score / 100)
                    }
                }
            }
            SectionCard { title: Tr.stats.cardDistribution; CardDistribution { stats: page.stats } }
            SectionCard {
                title: Tr.stats.ratingDistribution
                subtitle: Tr.stats.last30Days
                spacing: 12
                NoData { visible: !page.days.length }
                Repeater {
                    model: page.days.length
                        ? [Tr.quiz.again, Tr.quiz.hard, Tr.quiz.good, Tr.quiz.easy]
                        : []
                    ShareRow {
                        required property string modelData
                        required property int index
                        text: modelData
                        color: Theme.ratingPalette[index]
                        count: page.stats.ratings[index]
                        part: count / Math.max(1, ...page.stats.ratings)
                    }
                }
            }
        }
    }
}
