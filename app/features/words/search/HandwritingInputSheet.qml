import QtQuick
import Quelta.Words.Search

/// Handwriting input. Returns the recognized word.
QueltaSheet {
    id: sheet
    tall: true
    draggable: false
    Accessible.name: Tr.handwriting.inputTooltip
    onRejected: Nav.pop()

    WritingCanvasController { id: ink }
    HandwritingReader {
        id: reader
        onRecognized: text => { if (!text) unreadable(); else if (!sheet.leaving) Nav.pop(text) }
        onUnreadable: if (!sheet.leaving) Notices.show(
            Tr.handwriting.recognizeFailed, Notices.Warning
        )
    }
    component Tool: QueltaButton {
        kind: QueltaButton.GhostCompact
        icon.color: Theme.mutedForeground
    }

    Column {
        id: head
        width: parent.width
        Paragraph {
            horizontalAlignment: Text.AlignHCenter
            text: Tr.handwriting.inputHint
            color: Theme.mutedForeground
        }
        Row {
            // aligns the icon, not its button, with the canvas
            x: parent.width - width + 7
            spacing: 4
            Tool {
                objectName: "word-handwriting-undo"
                text: Tr.handwriting.undo
                icon.name: "undo-2"
                repeats: true
                onClicked: ink.undo()
            }
            Tool {
                objectName: "word-handwriting-clear"
                text: Tr.handwriting.clear
                icon.name: "eraser"
                onClicked: ink.clear()
            }
        }
        Gap { height: 8 }
    }
    AsyncView {
        width: parent.width
        height: Math.max(
            160, Math.round(sheet.height * 0.85) - 36 - head.height - 16 - actions.height
        )
        of: reader.model
        WritingCanvas { anchors.fill: parent; visible: reader.model.state.ready; controller: ink }
        HandwritingModelGate { anchors.fill: parent; visible: !reader.model.state.ready }
    }
    footer: CtaBar {
        id: actions
        primary: QueltaButton {
            objectName: "word-handwriting-confirm"
            text: Tr.common.confirm
            enabled: !ink.isEmpty
            busy: reader.reading
            onClicked: reader.read(ink)
        }
        secondary: QueltaButton {
            objectName: "word-handwriting-cancel"
            kind: QueltaButton.Outline
            text: Tr.common.cancel
            onClicked: Nav.pop()
        }
    }
}
