import QtQuick
import Quelta.Cards

/// Actions for a word that is written from memory.
ActionPair {
    id: actions
    required property WritingQuizCard card
    /// The main action.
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
