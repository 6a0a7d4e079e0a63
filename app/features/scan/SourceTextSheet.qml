import QtQuick
import Quelta.Scan

/// The searched text with highlighted words.
QueltaSheet {
    id: sheet
    required property ScanViewModel model

    title: Tr.scan.sourceTextTitle
    description: Tr.scan.sourceTextNormalizedHint
    tall: true
    onRejected: Nav.pop()

    Flow {
        width: parent.width
        spacing: 12
        Label { text: Tr.scan.sourceLegendExtracted; font: Theme.bodySmall }
        Label {
            text: Tr.scan.sourceLegendSkipped
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
    }
    Gap { height: 12 }
    Rectangle {
        width: parent.width
        height: text.height + 24
        radius: 12
        color: "transparent"
        border { width: 1; color: Theme.outline }
        TextEdit {
            id: text
            objectName: "scan-source-text"
            readonly property color bright: Theme.ink
            onBrightChanged: if (length) mark()
            Component.onCompleted: mark()
            function mark() {
                TextHighlighter.highlight(textDocument, sheet.model.state.sourceWords, bright)
            }
            x: 20
            y: 8
            width: parent.width - 40
            readOnly: true
            selectByMouse: true
            wrapMode: TextEdit.Wrap
            textFormat: TextEdit.PlainText
            renderType: Theme.renderingOf(length)
            text: sheet.model.state.sourceText
            font: Theme.face(18, 400, 0)
            color: Theme.mutedForeground
            onTextChanged: TextEdits.setLineHeight(textDocument, 32)
            Accessible.role: Accessible.StaticText
            Accessible.name: text.text
            WordSelection { of: text }
        }
    }
    Column {
        visible: sheet.model.state.unmatchedTerms.length
        width: parent.width
        topPadding: 16
        spacing: 4
        Paragraph {
            text: Tr.scan.sourceUnmatched(sheet.model.state.unmatchedTerms.length)
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Paragraph {
            objectName: "scan-source-unmatched"
            text: Array.from(sheet.model.state.unmatchedTerms).join(", ")
            leading: 1.5
        }
        Paragraph {
            text: Tr.scan.sourceUnmatchedHint
            leading: 1.5
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
    }
}
