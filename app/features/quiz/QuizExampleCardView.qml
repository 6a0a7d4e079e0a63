pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Quiz

/// A cloze card. The translation tells which word is meant, since others may fit the sentence too.
/// The reading follows after the answer.
ExampleCardLayout {
    id: view
    required property exampleQuizCard quiz
    property exampleQuizCard none

    readonly property exampleSentence example: quiz.example
    masked: Cloze.mask(example.sentence, quiz.maskTarget)
    word: quiz.maskTarget
    answer: quiz.answer.term
    choices: quiz.choices
    translation: example.meaning || quiz.answer.meaning

    // Space is reserved in advance, so that the question doesn't move.
    Gap { height: view.tight ? 4 : 12 }
    component Practice: WritingPracticeButton {
        objectName: "quiz-example-writing-practice"
        term: view.answer
        reading: view.quiz.answer.reading
    }
    SpokenReading {
        text: view.example.reading ?? ""
        voice {
            objectName: "quiz-example-read-aloud-sentence"
            spoken: view.example.sentence
            sentence: true
        }
        Practice {
            visible: view.tight
            kind: QueltaButton.GhostCompact
            size: 28
            icon.color: Theme.mutedForeground
        }
    }
    Item {
        width: parent.width
        height: view.tight ? 0 : 20 + practice.height
        Practice {
            id: practice
            visible: !view.tight
            anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }
            width: Math.max(180, implicitWidth)
        }
    }
}
