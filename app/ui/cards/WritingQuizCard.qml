import QtQuick
import Quelta.Cards

/// A word to write from memory. The result replaces the canvas.
Item {
    id: card
    property string term
    property string reading
    property string meaning
    property var verdict: null              // recognized text, and whether it is correct
    property bool showWritingPractice: false
    readonly property Item ground: base
    readonly property alias grading: reader.reading
    readonly property bool empty: ink.isEmpty
    readonly property alias result: answer.result
    readonly property ScrollArea scrolled: verdict ? answer.scrolled : question
    // in a low window or with large text, the paper is beside the question to be high enough
    readonly property bool beside: Theme.isLow(height)
    signal submitted(string recognized, bool correct)

    function submit(): void { reader.read(ink) }
    function giveUp(): void { ink.clear(); submitted("", false) }

    // The strokes stay while other cards are shown, until the next word is asked.
    property string drawn                   // the word of the strokes, until it is answered
    onSubmitted: drawn = ""
    onTermChanged: settled.start()
    onVerdictChanged: settled.start()
    onVisibleChanged: settled.start()
    Timer {
        id: settled
        interval: 0
        onTriggered: {
            if (!card.visible || card.verdict || card.drawn === card.term) return
            ink.clear()
            card.drawn = card.term
        }
    }

    WritingCanvasController { id: ink }
    HandwritingReader {
        id: reader
        expected: card.term
        onRecognized: (text, correct) => card.submitted(text, correct)
        onUnreadable: Notices.show(Tr.handwriting.recognizeFailed, Notices.Warning)
    }

    CardGround {
        id: base
        anchors.fill: parent
        text: Tr.quiz.writingExamLabel + ": " + card.meaning
    }
    ScrollArea {
        id: question
        x: card.beside ? 40 : Math.round((parent.width - width) / 2)
        y: card.beside ? Math.round((parent.height - height) / 2) : 24
        width: card.beside ? Math.round(parent.width * 0.36) : Math.min(parent.width - 80, 520)
        height: card.beside ? Math.min(contentHeight, parent.height - 2 * 12) : contentHeight
        contentHeight: lines.height
        Column {
            id: lines
            width: parent.width
            component Line: Paragraph {
                horizontalAlignment: Text.AlignHCenter
                color: Theme.mutedForeground
            }
            Line {
                visible: card.height >= 100 * Appearance.textScale
                text: Tr.quiz.writingExamLabel
                font: Theme.bodySmall
            }
            Gap { height: 8 }
            Line { visible: card.reading !== card.term; text: card.reading; font: Theme.bodyLarge }
            Gap { height: 4 }
            Line {
                text: card.meaning
                font: measure.advanceWidth > width ? Theme.titleSmall : Theme.titleLarge
                color: Theme.accent
            }
            TextMetrics { id: measure; text: card.meaning; font: Theme.titleLarge }
        }
    }
    Row {
        visible: !card.verdict
        x: paper.x + paper.width - width + 7
        y: paper.y - 36
        component Tool: QueltaButton {
            kind: QueltaButton.GhostCompact
            icon.color: Theme.mutedForeground
        }
        Tool {
            objectName: "quiz-writing-undo"
            text: Tr.handwriting.undo
            icon.name: "undo-2"
            repeats: true
            onClicked: ink.undo()
        }
        Tool {
            objectName: "quiz-writing-clear"
            text: Tr.handwriting.clear
            icon.name: "eraser"
            onClicked: ink.clear()
        }
    }
    Item {
        id: paper
        readonly property real room: parent.width - 80 - (card.beside ? question.width + 24 : 0)
        x: card.beside ? parent.width - width - 40 : Math.round((parent.width - width) / 2)
        // below the tools, which an answered card doesn't have
        y: card.beside ? (card.verdict ? 16 : 44) : question.y + question.height + 36
        height: Math.max(0, Math.min(room, parent.height - y - (card.beside ? 16 : 24)))
        // wide enough to write, even if it is low
        width: card.beside ? room : Math.min(room, Math.max(height, 480))
        WritingCanvas {
            anchors.fill: parent
            visible: !card.verdict && reader.model.state.ready
            controller: ink
        }
        HandwritingModelGate {
            anchors.fill: parent
            visible: !card.verdict && !reader.model.state.ready
        }
        WritingVerdictPanel {
            id: answer
            anchors.fill: parent
            visible: card.verdict
            term: card.term
            reading: card.reading
            verdict: card.verdict ? card.verdict : none
            showWritingPractice: card.showWritingPractice
        }
    }
}
