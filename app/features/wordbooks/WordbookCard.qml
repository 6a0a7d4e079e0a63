pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

/// A wordbook, drawn as a stack of cards, with its title, size and owner.
Pressable {
    id: card
    property int wordCount
    property var tags: []
    property string ownerNickname
    property int importCount
    property bool subscribed: false

    implicitHeight: labels.y + labels.height + 12
    Accessible.description: Spoken.list([
        subscribed ? sign.text : "", count.text, owner.text, ...Array.from(tags)
    ])

    background: Item {
        Rectangle {
            x: 8
            y: parent.height - 20
            width: parent.width - 16
            height: 24
            radius: 12
            color: Theme.subtleFill
            border { width: 1; color: Theme.outline }
        }
        CardBackground {
            anchors.fill: parent
            control: card
            framed: true
            border.color: card.hovered ? Theme.outlineVariant : Theme.outline
        }
    }
    contentItem: Item {
        Label {
            id: name
            x: 16
            y: 12
            width: Math.min(implicitWidth, count.x - 32 - (card.subscribed ? badge.width + 8 : 0))
            elide: Text.ElideRight
            text: card.text
            font: Theme.titleSmall
        }
        Row {
            id: badge
            visible: card.subscribed
            x: name.x + name.width + 8
            anchors.verticalCenter: name.verticalCenter
            spacing: 4
            Icon {
                name: "check"
                size: 14
                stroke: 2
                color: Theme.accent
                anchors.verticalCenter: parent.verticalCenter
            }
            Label {
                id: sign
                text: Tr.wordbooks.subscribed
                font: Theme.face(12, 600, 0)
                color: Theme.accent
            }
        }
        Label {
            id: count
            anchors { right: parent.right; rightMargin: 16; baseline: name.baseline }
            text: Tr.wordbooks.wordCount(card.wordCount)
            font: Theme.bodySmall
        }
        Flow {
            id: labels
            x: 16
            y: name.y + name.height + 7
            width: (owner.text ? owner.x : parent.width) - 32
            spacing: 6
            Repeater {
                id: chips
                model: card.tags
                Tag {
                    required property string modelData
                    width: Math.min(implicitWidth, labels.width)
                    text: modelData
                }
            }
            Label {
                visible: !chips.count
                height: Theme.forText(23)
                verticalAlignment: Text.AlignVCenter
                text: Tr.wordbooks.noTags
                font: Theme.labelLarge
                color: Theme.mutedForeground
            }
        }
        Label {
            id: owner
            width: Math.min(implicitWidth, parent.width / 2 - 16)
            anchors { right: parent.right; rightMargin: 16 }
            y: labels.y + 3
            elide: Text.ElideRight
            text: card.ownerNickname
                ? Tr.wordbooks.ownerImportCount(card.importCount, card.ownerNickname)
                : ""
            font: Theme.labelLarge
            color: Theme.mutedForeground
        }
    }
}
