import QtQuick
import Quelta.Cards

/// The correct word, the recognized text, and the result.
Rectangle {
    id: panel
    property string term
    property string reading
    property var verdict
    property bool showWritingPractice: false
    readonly property color ink: verdict.correct ? Theme.accent : Theme.error

    radius: 12
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }
    WritingPracticeButton {
        objectName: "quiz-writing-exam-practice"
        visible: panel.showWritingPractice
        x: 16
        y: 16
        kind: QueltaButton.FramedIcon
        term: panel.term
        reading: panel.reading
    }
    ReadAloudButton {
        objectName: "quiz-writing-read-aloud"
        x: panel.width - width - 16
        y: 16
        kind: QueltaButton.FramedIcon
        spoken: panel.term
        reading: panel.reading
    }
    Column {
        x: 16
        // long words leave space for the buttons
        y: Math.max(58, Math.round((parent.height - height) / 2))
        width: parent.width - 32
        KanjiText {
            objectName: "quiz-writing-answer"
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: panel.term
            font: Theme.face(36, 500, 0)
        }
        Gap { height: 16 }
        Paragraph {
            objectName: "quiz-writing-recognized"
            horizontalAlignment: Text.AlignHCenter
            text: panel.verdict.recognized
                ? Tr.quiz.writingRecognized(panel.verdict.recognized)
                : Tr.quiz.writingNotRecognized
            color: Theme.mutedForeground
        }
        Gap { height: 24 }
        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 8
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: panel.verdict.correct ? "circle-check" : "circle-x"
                size: 20
                color: panel.ink
            }
            Label {
                text: panel.verdict.correct ? Tr.quiz.writingCorrect : Tr.quiz.writingWrong
                font: Theme.face(18, 700, 0)
                color: panel.ink
            }
        }
    }
}
