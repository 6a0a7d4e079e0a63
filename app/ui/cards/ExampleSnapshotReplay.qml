import QtQuick
import Quelta.Cards

/// A sentence with a gap, as it was asked earlier. The learner sees what they picked then, or tries again.
ExampleCardLayout {
    id: replay
    required property var snapshot
    property bool practice: false
    property string practicePick        // what is chosen when they try again

    objectName: "quiz-history-example-replay"
    masked: snapshot.maskTarget ? snapshot.sentence.split(snapshot.maskTarget).join("____") : snapshot.sentence
    word: snapshot.maskTarget
    answer: snapshot.answer
    choices: snapshot.choices.map(term => ({ term: term }))
    picked: practice ? practicePick : snapshot.picked ?? ""
    revealed: !practice || practicePick
    keyPrefix: practice ? "quiz-history-practice-choice" : "quiz-history-choice"
    footer: Paragraph { visible: !replay.practice && !replay.picked; topPadding: 12; text: Tr.quizHistory.replayNoPick; font: Theme.bodySmall; color: Theme.mutedForeground }

    Paragraph {
        visible: replay.practice
        topPadding: 12
        horizontalAlignment: Text.AlignHCenter
        text: replay.picked === replay.answer ? Tr.quizHistory.replayCorrect : Tr.quizHistory.replayWrong
        font: Theme.titleSmall
        color: replay.picked === replay.answer ? Theme.accent : Theme.error
        Accessible.role: Accessible.AlertMessage
    }
}
