import QtQuick
import Quelta.Cards

/// A cloze sentence from the quiz history, with the original answer or for another try.
ExampleCardLayout {
    id: replay
    property var snapshot: null
    property bool practice: false
    property string practicePick        // the choice of the new try
    readonly property var asked: snapshot ?? ({
        sentence: "",
        maskTarget: "",
        answer: "",
        choices: []
    })

    objectName: "quiz-history-example-replay"
    masked: Cloze.mask(asked.sentence, asked.maskTarget)
    word: asked.maskTarget
    answer: asked.answer
    choices: asked.choices.map(term => ({ term: term }))
    picked: practice ? practicePick : asked.picked ?? ""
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
        visible: replay.practice
        topPadding: 12
        horizontalAlignment: Text.AlignHCenter
        text: replay.picked === replay.answer
            ? Tr.quizHistory.replayCorrect
            : Tr.quizHistory.replayWrong
        font: Theme.titleSmall
        color: replay.picked === replay.answer ? Theme.accent : Theme.error
        Accessible.role: Accessible.Notification
    }
}
