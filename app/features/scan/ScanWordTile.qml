import QtQuick
import Quelta.Scan

/// A found word.
Pressable {
    id: tile
    required property extractedWord word
    property bool selected: false
    signal toggled()

    enabled: word.entryId && !word.owned
    implicitHeight: Math.max(64, lines.height + 20)
    opacity: enabled ? 1 : 0.5
    tint: down ? 0.05 : hovered || visualFocus ? 0.025 : 0
    text: word.term
    onClicked: toggled()
    Accessible.description: Spoken.list([
        reading.text, meaning.text, word.adjusted ? variant.text : "", word.jlpt ? level.text : ""
    ])
    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: selected

    background: CardBackground { control: tile; framed: true }
    contentItem: Item {
        Rectangle {
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: 18
            height: 18
            radius: 4
            opacity: tile.enabled ? 1 : 0.4
            color: tile.selected ? Theme.accent : Theme.surface
            border { width: 1; color: tile.selected ? Theme.accent : Theme.outlineVariant }
            Icon {
                anchors.centerIn: parent
                visible: tile.selected
                name: "check"
                size: 14
                stroke: 2
                color: Theme.surface
            }
        }
        Column {
            id: lines
            x: 50
            anchors.verticalCenter: parent.verticalCenter
            width: level.x - x - 12
            spacing: 2
            Row {
                spacing: 8
                Label { id: term; text: tile.word.term; font: Theme.titleMedium }
                Label {
                    id: reading
                    anchors.baseline: term.baseline
                    text: tile.word.reading === tile.word.term ? "" : tile.word.reading
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
                Tag {
                    id: variant
                    visible: tile.word.adjusted
                    anchors.verticalCenter: term.verticalCenter
                    text: Tr.scan.matchVariant
                }
            }
            Label {
                id: meaning
                visible: text
                width: parent.width
                elide: Text.ElideRight
                text: tile.word.owned ? Tr.wordForm.alreadyAdded : tile.word.meaning
                font: tile.word.owned ? Theme.bodySmall : Theme.bodyMedium
                color: tile.word.owned ? Theme.mutedForeground : Theme.accent
            }
        }
        Tag {
            id: level
            visible: tile.word.jlpt
            anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            text: "N" + tile.word.jlpt
        }
    }
}
