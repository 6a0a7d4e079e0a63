import QtQuick
import Quelta.Quiz

QueltaPage {
    id: page
    required property QuizSession model
    readonly property var card: model.state.current

    title: Tr.quiz.title
    AsyncView {
        anchors.fill: parent
        of: page.model
        loadingLabel: Tr.quiz.preparingDeck
        empty: !page.card
        emptyState: QueltaEmptyState { anchors.fill: parent; iconName: "check"; title: Tr.quiz.empty.title; message: Tr.quiz.empty.subtitle }
        StudyCard {
            anchors.fill: parent
            tapKey: "quiz-card-tap"
            wordId: page.card?.dueCard.word.id ?? ""
            term: page.card?.dueCard.word.term ?? ""
            reading: page.card?.dueCard.word.reading ?? ""
            meaning: page.card?.dueCard.word.meaning ?? ""
            notes: page.card?.dueCard.word.notes ?? ""
            leech: page.card?.dueCard.word.leech ?? false
            revealed: page.model.state.revealed
            examples: page.card?.examples ?? []
            showWritingPractice: true
            onTapped: page.model.toggleReveal()
        }
    }
}
