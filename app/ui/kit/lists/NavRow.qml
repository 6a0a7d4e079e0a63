import Quelta.Kit
import QtQuick

/// Card that opens another page.
Pressable {
    id: row
    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(54, label.implicitHeight + 32)
    padding: 16

    background: CardBackground { control: row }
    contentItem: Item {
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: row.icon.name
            color: Theme.accent
        }
        Label {
            id: label
            x: 30
            width: parent.width - x - 26
            anchors.verticalCenter: parent.verticalCenter
            wrapMode: Text.Wrap
            text: row.text
            font: Theme.titleSmall
        }
        Icon {
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            name: "chevron-right"
            color: Theme.mutedForeground
        }
    }
}
