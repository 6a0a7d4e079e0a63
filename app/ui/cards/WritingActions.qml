import QtQuick
import Quelta.Cards

/// What can be done with a word that is being written by heart.
ActionPair {
    id: actions
    required property WritingQuizCard card
    /// Leads on from here.
    readonly property Item main: card.empty ? secondary : primary

    gap: 8
    secondary: QueltaButton {
        objectName: "quiz-writing-dont-know"
        kind: QueltaButton.Outline
        text: Tr.quiz.writingDontKnow
        enabled: !actions.card.grading
        onClicked: actions.card.giveUp()
    }
    primary: QueltaButton {
        objectName: "quiz-writing-submit"
        text: Tr.quiz.writingSubmit
        busy: actions.card.grading
        enabled: !actions.card.empty
        onClicked: actions.card.submit()
    }
}
