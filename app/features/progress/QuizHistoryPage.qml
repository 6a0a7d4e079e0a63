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
        list.footer: QuizHistoryEnd { }
        rowHeight: 64
        emptyState: QueltaEmptyState {
            objectName: "quiz-history-empty"
            anchors.fill: parent
            large: true
            iconName: "history"
            title: Tr.quizHistory.empty
            message: Tr.quizHistory.emptyHint
        }
        delegate: QuizHistoryDayRow { }
    }
}
