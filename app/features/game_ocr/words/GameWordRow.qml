import QtQuick
import Quelta.GameOcr

/// A word with its actions: in the overlay a single button that asks for the target, otherwise two.
Item {
    id: row
    required property gameVocabularyRow word
    required property int standing     // a GameWordState
    property bool overlay: false
    property bool last: false          // last in its column
    signal add()
    signal addToBook()
    readonly property bool unknown: standing === GameWordState.Missing
        || standing === GameWordState.Failed
    readonly property bool saved: standing === GameWordState.Saved
    readonly property bool saving: standing === GameWordState.Saving
    readonly property string told: Spoken.list(
        [saved ? Tr.gameOcr.added : "", word.reading, explanation.text]
    )

    // the keyboard goes on beside the button that is done
    onSavedChanged: if (saved && only.focus) filing.focus = true
    height: Theme.forText(overlay ? 62 : 68)
    objectName: "game-ocr-word-row-" + word.id
    Divider { visible: !row.last; anchors.bottom: parent.bottom }
    Column {
        width: (row.overlay ? keep.x : tools.x) - 16
        y: row.overlay ? 4 : 5            // aligns the baselines of both columns
        spacing: row.overlay ? 0 : 1
        Label {
            width: parent.width
            elide: Text.ElideRight
            text: row.word.term
            font: Theme.titleMedium
        }
        Label {
            visible: text && text !== row.word.term
            width: parent.width
            elide: Text.ElideRight
            text: row.word.reading
            font: Theme.labelLarge
            color: Theme.mutedForeground
        }
        Label {
            id: explanation
            width: parent.width
            wrapMode: row.unknown ? Text.Wrap : Text.NoWrap
            maximumLineCount: row.unknown ? 2 : 1
            elide: Text.ElideRight
            text: row.standing === GameWordState.Missing ? Tr.gameOcr.missing
                : row.standing === GameWordState.Failed ? Tr.gameOcr.wordFailed
                : row.word.meaning
            font: row.unknown ? Theme.bodySmall : Theme.bodyMedium
            color: row.unknown ? Theme.mutedForeground : Theme.accent
        }
    }
    Row {
        id: tools
        visible: !row.overlay
        anchors { right: parent.right; rightMargin: -9; verticalCenter: parent.verticalCenter }
        spacing: 4
        GameTool {
            id: only
            objectName: "game-ocr-word-add-" + row.word.id
            enabled: !row.unknown && !row.saved
            busy: row.saving
            text: row.saved ? Tr.gameOcr.added : Tr.gameOcr.addWordOnly
            icon.name: row.saved ? "" : "plus"
            Accessible.name: row.word.term + ", " + text
            Accessible.description: row.told
            onClicked: row.add()
            // disabled without being faded, since it means "saved"
            Icon {
                visible: row.saved
                anchors.centerIn: parent
                name: "check"
                color: Theme.accent
            }
        }
        GameTool {
            id: filing
            objectName: "game-ocr-word-add-to-book-" + row.word.id
            enabled: !row.unknown
            text: Tr.gameOcr.addToBook
            icon.name: "library-big"
            Accessible.name: row.word.term + ", " + text
            Accessible.description: row.told
            onClicked: row.addToBook()
        }
    }
    QueltaButton {
        id: keep
        visible: row.overlay
        objectName: "game-ocr-word-add-" + row.word.id
        kind: QueltaButton.Chip
        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        implicitHeight: Theme.forText(32)
        implicitWidth: Math.max(74, implicitContentWidth + 24)
        horizontalPadding: 12
        opacity: row.saved ? 0.6 : 1
        enabled: !row.unknown
        busy: row.saving
        text: row.standing === GameWordState.Missing ? Tr.gameOcr.notFound
            : row.standing === GameWordState.Failed ? Tr.gameOcr.failed
            : row.saved ? Tr.gameOcr.added
            : Tr.gameOcr.add
        Accessible.name: row.word.term + ", " + text
        Accessible.description: row.told
        onClicked: row.add()
    }
}
