pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Quiz

/// Distribution of the ratings of a day.
Column {
    id: shares
    required property var ratings       // each with label, count and colour
    readonly property int sum: ratings.reduce((all, rating) => all + rating.count, 0)
    width: parent ? parent.width : implicitWidth

    Label {
        text: Tr.quiz.report.responseBreakdown
        font: Theme.labelLarge
        color: Theme.mutedForeground
        Announcement {
            text: shares.ratings.map(rating => rating.label + " " + rating.count).join(", ")
        }
    }
    Gap { height: 8 }
    Row {
        id: bar
        objectName: "quiz-report-accuracy-bar"
        readonly property int last: shares.ratings.length - 1
        width: parent.width
        spacing: 2
        Repeater {
            model: shares.ratings
            Item {
                id: share
                required property int index
                required property var modelData
                width: (bar.width - 2 * bar.last) * modelData.count / shares.sum
                height: 8
                clip: true
                // only the ends of the whole bar are rounded
                Rectangle {
                    x: share.index ? -4 : 0
                    width: share.width + (share.index ? 4 : 0) + (share.index < bar.last ? 4 : 0)
                    height: 8
                    radius: 4
                    color: share.modelData.colour
                }
            }
        }
    }
    Gap { height: 8 }
    Flow {
        width: parent.width
        spacing: 12
        Repeater {
            model: shares.ratings
            Row {
                id: entry
                required property var modelData
                spacing: 4
                Rectangle {
                    anchors.verticalCenter: parent.verticalCenter
                    width: 12
                    height: 6
                    radius: 3
                    color: entry.modelData.colour
                }
                Label {
                    text: entry.modelData.label + " " + entry.modelData.count
                    font: Theme.labelLarge
                    color: Theme.mutedForeground
                }
            }
        }
    }
}
