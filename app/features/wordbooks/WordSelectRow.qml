import QtQuick
import Quelta.Wordbooks

/// A selectable word.
Pressable {
    id: row
    property wordResponse word
    property bool selected: false

    implicitHeight: Math.max(53, term.height + 24)
    text: word.term
    Accessible.description: word.reading + ", " + word.meaning
    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: selected

    background: CardBackground {
        control: row
        framed: true
        color: row.selected ? Theme.over(Theme.primary, 0.12, Theme.cardSurface) : Theme.cardSurface
        border.color: row.selected ? Theme.primary : Theme.outline
    }
    contentItem: Item {
        Label {
            id: term
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(implicitWidth, parent.width / 2)
            elide: Text.ElideRight
            text: row.word.term
            font: Theme.titleMedium
        }
        Label {
            id: reading
            anchors { left: term.right; leftMargin: 8; baseline: term.baseline }
            width: Math.min(implicitWidth, parent.width / 4)
            elide: Text.ElideRight
            text: row.word.reading
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Label {
            anchors {
                left: reading.right
                leftMargin: 16
                right: tick.left
                rightMargin: row.selected ? 8 : 0
                baseline: term.baseline
            }
            horizontalAlignment: Text.AlignRight
            elide: Text.ElideRight
            text: row.word.meaning
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Icon {
            id: tick
            visible: row.selected
            width: visible ? size : 0
            anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            name: "check"
            size: 18
            color: Theme.accent
        }
    }
}
