pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Quiz

/// The current card.
Item {
    id: face
    required property QuizSession model
    readonly property alias example: example
    readonly property alias writing: writing
    /// Focused while the question is open.
    readonly property Item ground: {
        switch (body) {
        case QuizBody.Word: return word.ground
        case QuizBody.Example: return example.ground
        case QuizBody.Writing: return writing.ground
        default: return null
        }
    }

    readonly property ScrollArea scrolled: body === QuizBody.Word ? word
        : body === QuizBody.Example ? example.scrolled
        : body === QuizBody.Writing ? writing.scrolled
        : null

    readonly property int body: model.state.body
    property quizCard none
    readonly property quizCard card: model.state.current ?? none
    readonly property wordResponse asked: card.dueCard.word

    StudyCard {
        id: word
        visible: face.body === QuizBody.Word
        anchors.fill: parent
        corner: 16
        tapKey: "quiz-card-tap"
        wordId: face.asked.id
        term: face.asked.term
        reading: face.asked.reading
        meaning: face.asked.meaning
        notes: face.asked.notes ?? ""
        leech: face.asked.leech
        hasTwin: face.card.hasTwin
        revealed: face.model.state.revealed
        examples: face.card.examples
        showWritingPractice: true
        onTapped: face.model.toggleReveal()
    }
    QuizExampleCardView {
        id: example
        visible: face.body === QuizBody.Example
        anchors.fill: parent
        quiz: face.card.quiz ?? example.none
        revealed: face.model.state.revealed
        picked: face.model.state.shownTerm ?? ""
        onChosen: term => face.model.choose(term)
    }
    WritingQuizCard {
        id: writing
        objectName: "quiz-writing-card"
        visible: face.body === QuizBody.Writing
        anchors.fill: parent
        term: face.asked.term
        reading: face.asked.reading
        meaning: face.asked.meaning
        verdict: face.model.state.shownVerdict
        showWritingPractice: true
        onSubmitted: (recognized, correct) => face.model.submitWriting(recognized, correct)
    }
    Repeater {
        model: face.body === QuizBody.EarlierCard ? 1 : 0
        QuizPriorCardBody {
            property quizHistoryCardResponse none
            anchors.fill: parent
            card: face.model.state.currentPrior ?? none
        }
    }
}
