import QtQuick
import Quelta.GameOcr

/// Selectable text or translation of a game. The next one waits while a part is selected, to be
/// copied or looked up.
TextEdit {
    id: said
    property string latest
    function take() { if (!selected.running) text = latest }
    onLatestChanged: take()
    onSelectedTextChanged: {
        if (selectedText) return selected.restart()
        selected.stop()
        take()
    }
    Timer { id: selected; interval: 15000; onTriggered: said.take() }

    readonly property int line: Math.round(font.pixelSize * 1.47)
    readonly property int above: Math.round((line - font.pixelSize * 1.193) / 2)

    width: parent ? parent.width : implicitWidth
    topPadding: -above         // distributes the extra line height, which Qt puts above the text
    bottomPadding: above
    readOnly: true
    selectByMouse: true
    wrapMode: TextEdit.Wrap
    textFormat: TextEdit.PlainText
    font: Theme.bodyLarge
    color: Theme.ink
    selectionColor: Theme.fade(Theme.accent, 0.3)
    selectedTextColor: Theme.ink
    onTextChanged: TextEdits.setLineHeight(textDocument, line)
    onLineChanged: TextEdits.setLineHeight(textDocument, line)
    Accessible.role: Accessible.StaticText
    Accessible.name: text
    WordSelection { of: said }
}
