import QtQuick
import Quelta.Progress

CardRow {
    id: day
    required property quizHistoryRow row
    required property int index
    objectName: "quiz-history-day-" + index
    width: ListView.view.contentWidth
    text: row.id + ", " + figures.text
    onClicked: Nav.push(Routes.quizHistoryDayFor(row.id))
    Column {
        width: parent.width
        spacing: 4
        Label { text: day.row.id; font: Theme.titleSmall; Accessible.ignored: true }
        Label {
            id: figures
            text: Tr.quizHistory.cards(day.row.cards)
                + " · "
                + Tr.quizHistory.accuracy(day.row.accuracy)
            font: Theme.bodySmall
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
    }
}
