import QtQuick
import Quelta.Progress

/// Says that the list doesn't reach the first study day.
Item {
    id: end
    readonly property QuizHistory model: (ListView.view as ListBase).source as QuizHistory

    visible: model.endsEarly
    width: ListView.view.contentWidth
    height: visible ? note.height + 16 : 0
    Paragraph {
        id: note
        objectName: "quiz-history-end"
        width: parent.width
        y: 16
        horizontalAlignment: Text.AlignHCenter
        text: Tr.quizHistory.onlyLatest(end.model.total)
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
}
