import QtQuick
import Quelta.Words.Search

/// A search result. Already saved words can't be selected, but stay focusable and explain why.
Item {
    id: row
    property dictionaryMatch match
    property bool last: false
    signal selected()
    signal reported()

    readonly property dictionarySelection entry: match.entry
    readonly property bool available: entry.dictionaryEntryId && !match.owned
    implicitHeight: Math.max(64, texts.height + 22)

    Pressable {
        id: face
        anchors.fill: parent
        onClicked: if (row.available) row.selected()
        Accessible.name: Array.from([
            row.entry.term, row.entry.reading, row.entry.meaning,
            row.match.owned ? Tr.wordForm.alreadyAdded : ""
        ]).filter(part => part).join(", ")
        background: Item {
            Rectangle {
                anchors { fill: parent; margins: 4 }
                radius: 8
                color: Theme.ink
                opacity: row.available ? face.tint / 2 : 0
            }
            Divider {
                visible: !row.last
                x: 16
                y: parent.height - 1
                width: parent.width - 32
                color: Theme.subtleFill
            }
            FocusRing { corner: 8; anchors.margins: 4; visible: face.ringed }
        }
    }
    Column {
        id: texts
        x: 16
        width: level.x - x - 12
        anchors.verticalCenter: parent.verticalCenter
        opacity: row.available ? 1 : 0.5
        spacing: 2
        Row {
            spacing: 8
            Label { id: term; text: row.entry.term; font: Theme.titleMedium }
            Label {
                visible: text && text !== term.text
                anchors.baseline: term.baseline
                text: row.entry.reading
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            Label {
                visible: row.match.owned
                anchors.baseline: term.baseline
                text: Tr.wordForm.alreadyAdded
                font: Theme.labelLarge
                color: Theme.mutedForeground
            }
            Tag {
                objectName: "word-search-result-ai-badge"
                visible: row.match.generated
                anchors.verticalCenter: term.verticalCenter
                ink: Theme.accent
                text: Tr.wordForm.sourceAi
            }
        }
        Label {
            width: parent.width
            elide: Text.ElideRight
            text: row.entry.meaning
            color: Theme.accent
        }
    }
    Tag {
        id: level
        visible: row.entry.jlptLevel
        anchors { right: flag.left; rightMargin: 8; verticalCenter: parent.verticalCenter }
        opacity: row.available ? 1 : 0.5
        text: "N" + row.entry.jlptLevel
    }
    QueltaButton {
        id: flag
        objectName: "word-search-result-report-" + row.entry.dictionaryEntryId
        visible: row.entry.dictionaryEntryId
        anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter }
        kind: QueltaButton.GhostCompact
        text: Tr.dataError.action
        icon { name: "flag"; width: 16; color: Theme.mutedForeground }
        onClicked: row.reported()
    }
}
