pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Progress

QueltaPage {
    id: page
    required property QuizHistory model

    title: Tr.quizHistory.title
    actions: RefreshAction { objectName: "quiz-history-refresh"; onClicked: page.model.refresh() }
    AsyncList {
        anchors.fill: parent
        of: page.model
        changesElsewhere: true
        rowHeight: 64
        emptyState: QueltaEmptyState {
            objectName: "quiz-history-empty"
            anchors.fill: parent
            large: true
            iconName: "history"
            title: Tr.quizHistory.empty
            message: Tr.quizHistory.emptyHint
        }
        delegate: CardRow {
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
    }
}
