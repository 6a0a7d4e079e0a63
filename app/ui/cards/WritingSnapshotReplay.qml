import QtQuick
import Quelta.Cards

/// A handwritten answer from the quiz history.
Rectangle {
    id: replay
    required property writingSnapshot snapshot
    property writingSnapshot none
    readonly property color ink: snapshot.correct ? Theme.success : Theme.error

    objectName: "quiz-history-writing-replay"
    width: parent ? parent.width : implicitWidth
    implicitHeight: read.height + 24
    radius: 8
    color: Theme.subtleFill
    Icon {
        x: 12
        anchors.verticalCenter: parent.verticalCenter
        name: replay.snapshot.correct ? "circle-check" : "circle-x"
        size: 20
        color: replay.ink
    }
    Column {
        id: read
        x: 44
        y: 12
        width: verdict.x - x - 12
        spacing: 2
        Label {
            text: Tr.quizHistory.replayRecognized
            font: Theme.labelLarge
            color: Theme.mutedForeground
        }
        Paragraph {
            text: replay.snapshot.recognized || Tr.quizHistory.replayNotRecognized
            font: Theme.titleMedium
        }
    }
    Label {
        id: verdict
        anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
        text: replay.snapshot.correct ? Tr.quizHistory.replayCorrect : Tr.quizHistory.replayWrong
        font: Theme.face(14, 600, 0)
        color: replay.ink
    }
}
