import QtQuick
import Quelta.Quiz

/// A sentence with a gap. Once it is filled, the learner sees how it is read and what it means.
ExampleCardLayout {
    id: view
    property var quiz                   // the sentence, the choices and the answer

    readonly property var example: quiz?.example ?? ({ sentence: "" })
    masked: quiz?.maskTarget ? example.sentence.split(quiz.maskTarget).join("____") : example.sentence
    word: quiz?.maskTarget ?? ""
    answer: quiz?.answer.term ?? ""
    choices: quiz?.choices ?? []

    Gap { height: view.tight ? 4 : 12 }
    SpokenReading { text: view.example.reading ?? ""; voice { objectName: "quiz-example-read-aloud-sentence"; spoken: view.example.sentence; sentence: true } }
    Gap { visible: !view.tight; height: 4 }
    Paragraph { visible: text; horizontalAlignment: Text.AlignHCenter; leading: 1.4; text: view.example.meaning ?? ""; font: Theme.bodyLarge; color: Theme.accent }
    Gap { height: view.tight ? 8 : 20 }
    WritingPracticeButton { objectName: "quiz-example-writing-practice"; anchors.horizontalCenter: parent.horizontalCenter; width: 180; term: view.answer; reading: view.quiz?.answer.reading ?? "" }
}
