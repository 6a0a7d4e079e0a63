import QtQuick
import Quelta.Writing

/// Sheet for tracing a word.
QueltaSheet {
    id: sheet
    property string term
    property string reading
    readonly property alias ink: ink

    tall: true
    draggable: false
    Accessible.name: Tr.handwriting.title
    onRejected: Nav.pop()

    WritingCanvasController { id: ink }
    component Tool: QueltaButton {
        kind: QueltaButton.GhostCompact
        icon.color: Theme.mutedForeground
    }

    Column {
        id: head
        width: parent.width
        Paragraph {
            horizontalAlignment: Text.AlignHCenter
            text: sheet.term
            font: Theme.face(36, 500, 0)
        }
        Gap { height: 4 }
        Paragraph {
            horizontalAlignment: Text.AlignHCenter
            text: sheet.reading
            color: Theme.mutedForeground
        }
        Gap { height: 8 }
        Item {
            width: parent.width
            height: tools.height
            Label {
                anchors {
                    left: parent.left
                    right: tools.left
                    verticalCenter: tools.verticalCenter
                }
                wrapMode: Text.Wrap
                text: Tr.handwriting.traceHint
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            Row {
                id: tools
                // aligns the icon, not its button, with the canvas
                x: parent.width - width + 7
                spacing: 4
                ReadAloudButton {
                    objectName: "writing-read-aloud"
                    spoken: sheet.term
                    reading: sheet.reading
                }
                Tool {
                    objectName: "writing-undo"
                    text: Tr.handwriting.undo
                    icon.name: "undo-2"
                    repeats: true
                    onClicked: ink.undo()
                }
                Tool {
                    objectName: "writing-clear"
                    text: Tr.handwriting.clear
                    icon.name: "eraser"
                    onClicked: ink.clear()
                }
            }
        }
        Gap { height: 8 }
    }
    WritingCanvas {
        width: parent.width
        height: Math.max(
            160, Math.round(sheet.height * 0.85) - 36 - head.height - 16 - actions.height
        )
        controller: ink
        traceText: sheet.term
    }
    footer: CtaBar {
        id: actions
        primary: QueltaButton {
            objectName: "writing-done"
            text: Tr.common.done
            enabled: !ink.isEmpty
            onClicked: Nav.pop(true)
        }
        secondary: QueltaButton {
            objectName: "writing-cancel"
            kind: QueltaButton.Outline
            text: Tr.common.cancel
            onClicked: Nav.pop()
        }
    }
}
