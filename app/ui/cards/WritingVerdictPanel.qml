import QtQuick
import Quelta.Cards

/// The correct word, the recognized text, and the result.
CardFrame {
    id: panel
    required property writingSnapshot verdict
    property writingSnapshot none
    property string term
    property string reading
    property bool showWritingPractice: false
    readonly property alias scrolled: view
    readonly property alias result: correctness.text
    readonly property bool low: height < 240 * Appearance.textScale
    readonly property color ink: verdict.correct ? Theme.accent : Theme.error

    readonly property real gap: low ? 4 : 24

    ScrollArea {
        id: view
        x: 1
        y: 1
        width: panel.width - 2
        height: result.y - panel.gap
        contentHeight: answer.y + answer.height
        Column {
            id: answer
            readonly property real whole: height + panel.gap + result.height
            // the buttons are beside it in a low panel, else above
            x: panel.low ? 64 : 16
            y: Math.max(panel.low ? 8 : 58, Math.round((panel.height - whole) / 2))
            width: panel.width - 2 * x
            KanjiText {
                objectName: "quiz-writing-answer"
                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                text: panel.term
                font: Theme.wordFace(panel.term, width, 20, panel.low ? 28 : 36)
            }
            Gap { height: panel.low ? 4 : 16 }
            Paragraph {
                objectName: "quiz-writing-recognized"
                horizontalAlignment: Text.AlignHCenter
                text: panel.verdict.recognized
                    ? Tr.quiz.writingRecognized(panel.verdict.recognized)
                    : Tr.quiz.writingNotRecognized
                color: Theme.mutedForeground
            }
        }
    }
    Row {
        id: result
        // never scrolled out of a low panel
        y: Math.min(
            answer.y + answer.height + panel.gap, panel.height - height - (panel.low ? 8 : 16)
        )
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 8
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: panel.verdict.correct ? "circle-check" : "circle-x"
            size: 20
            color: panel.ink
        }
        Label {
            id: correctness
            text: panel.verdict.correct ? Tr.quiz.writingCorrect : Tr.quiz.writingWrong
            font: Theme.face(18, 700, 0)
            color: panel.ink
        }
    }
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
}
