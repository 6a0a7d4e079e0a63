import QtQuick
import Quelta.Quiz

/// Buttons below the card. The main action is always in the right half.
Item {
    id: actions
    required property QuizSession model
    required property WritingQuizCard writing

    // Accessible text of the answer for the focused button, once it is revealed.
    readonly property string answer: model.state.revealed || model.state.writingVerdict
        ? Spoken.word(word.term, word.reading, word.meaning, word.leech)
        : ""
    property quizCard noCard
    property quizHistoryCardResponse noPrior
    readonly property quizCard card: model.state.current ?? noCard
    readonly property quizHistoryCardResponse prior: model.state.currentPrior ?? noPrior
    readonly property wordResponse word: prior.word.id ? prior.word : card.dueCard.word
    readonly property alias rating: rating
    readonly property int bar: model.state.bar
    readonly property real more: selection.visible ? selection.more : 0
    /// The main action.
    readonly property Item main: {
        switch (bar) {
        case QuizBar.Rating: return rating.main
        case QuizBar.Selection: return selection.main
        case QuizBar.Answered: return answered.primary
        case QuizBar.ExampleAnswer: return example.primary
        case QuizBar.Writing: return writingAsked.main
        case QuizBar.WritingVerdict: return writingAnswered.primary
        default: return null
        }
    }
    function told(result: string): string { return answer ? result + ": " + answer : "" }
    function nameOf(rating: int): string {
        return [Tr.quiz.again, Tr.quiz.hard, Tr.quiz.good, Tr.quiz.easy][rating - 1] ?? ""
    }

    component Pair: ActionPair { anchors.verticalCenter: parent.verticalCenter; gap: 8 }
    component Next: QueltaButton { text: Tr.common.next }

    QuizRatingBar {
        id: rating
        visible: actions.bar === QuizBar.Rating
        anchors.fill: parent
        chosen: actions.model.state.currentRating
        onRated: rating => actions.model.selectWordRating(rating)
    }
    QuizWordSelectionBar {
        id: selection
        visible: actions.bar === QuizBar.Selection
        anchors.fill: parent
        rating: actions.nameOf(actions.model.state.currentRating)
        save: actions.model.state.wordReviewSaveState
        unwritten: actions.model.unwritten
        answer: actions.answer
        onAgain: actions.model.chooseWordRatingAgain()
        onConfirmed: actions.model.confirmWordRating()
        onRetried: actions.model.retryWordRating()
        onReloaded: actions.model.restart()
    }
    Pair {
        id: answered
        visible: actions.bar === QuizBar.Answered
        secondary: Paragraph {
            id: rated
            objectName: "quiz-already-rated"
            verticalAlignment: Text.AlignVCenter
            text: Tr.quiz.alreadyRated(
                actions.nameOf(
                    actions.prior.quality || actions.model.state.currentRating
                )
            )
            color: Theme.mutedForeground
        }
        primary: Next {
            objectName: "quiz-answered-next"
            repeats: true
            onClicked: actions.model.goForward()
            Accessible.description: rated.text + ", " + actions.answer
        }
    }
    Pair {
        id: example
        readonly property bool solved: actions.model.state.answeredCorrectly
        visible: actions.bar === QuizBar.ExampleAnswer
        secondary: QueltaButton {
            objectName: "quiz-example-easy"
            visible: example.solved
            kind: QueltaButton.Outline
            text: Tr.quiz.easy
            onClicked: actions.model.rate(QuizRating.Easy)
        }
        primary: Next {
            objectName: "quiz-example-next"
            onClicked: actions.model.rate(actions.model.state.earnedRating)
            Accessible.description: actions.told(
                example.solved ? Tr.quizHistory.replayCorrect : Tr.quizHistory.replayWrong
            )
        }
    }
    WritingActions {
        id: writingAsked
        visible: actions.bar === QuizBar.Writing
        anchors.verticalCenter: parent.verticalCenter
        card: actions.writing
    }
    Pair {
        id: writingAnswered
        readonly property bool correct: actions.model.state.answeredCorrectly
        visible: actions.bar === QuizBar.WritingVerdict
        secondary: QueltaButton {
            objectName: writingAnswered.correct
                ? "quiz-writing-mark-wrong"
                : "quiz-writing-mark-correct"
            kind: QueltaButton.Outline
            text: writingAnswered.correct ? Tr.quiz.writingWrong : Tr.quiz.writingCorrect
            Accessible.name: Tr.quiz.writingCorrect
            Accessible.checkable: true
            Accessible.checked: writingAnswered.correct
            onClicked: actions.model.setWritingVerdict(!writingAnswered.correct)
        }
        primary: Next {
            objectName: "quiz-writing-next"
            onClicked: actions.model.rate(actions.model.state.earnedRating)
            Accessible.description: actions.told(
                writingAnswered.correct ? Tr.quiz.writingCorrect : Tr.quiz.writingWrong
            )
        }
    }
}
