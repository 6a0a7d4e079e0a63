import QtQuick
import Quelta.Cards

/// A cloze sentence from the quiz history, with the original answer or for another try.
ExampleCardLayout {
    id: replay
    required property exampleSnapshot snapshot
    property exampleSnapshot none
    property bool practice: false
    property string practicePick        // the choice of the new try
    property string reading             // of the answer
    readonly property alias result: verdict.text

    objectName: "quiz-history-example-replay"
    masked: Cloze.mask(snapshot.sentence, snapshot.maskTarget)
    word: snapshot.maskTarget
    answer: snapshot.answer
    choices: Array.from(snapshot.choices, term => ({
        term: term, reading: term === snapshot.answer ? reading : ""
    }))
    picked: practice ? practicePick : snapshot.picked ?? ""
    revealed: !practice || practicePick
    keyPrefix: practice ? "quiz-history-practice-choice" : "quiz-history-choice"
    footer: Paragraph {
        visible: !replay.practice && !replay.picked
        topPadding: 12
        text: Tr.quizHistory.replayNoPick
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }

    Paragraph {
        id: verdict
        visible: replay.practice
        topPadding: 12
        horizontalAlignment: Text.AlignHCenter
        text: replay.picked === replay.answer
            ? Tr.quizHistory.replayCorrect
            : Tr.quizHistory.replayWrong
        font: Theme.titleSmall
        color: replay.picked === replay.answer ? Theme.accent : Theme.error
    }
}
