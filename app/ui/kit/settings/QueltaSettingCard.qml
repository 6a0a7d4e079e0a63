import Quelta.Kit
import QtQuick

/// A setting in a frame of its own: title, description and value.
Pressable {
    id: card
    property string description
    default property alias trailing: tail.data

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    padding: 12
    opacity: enabled ? 1 : 0.4
    Accessible.description: description

    background: Rectangle {
        radius: 8
        color: "transparent"
        border { width: 1; color: Theme.outline }
        StateTint { control: card; radius: 8 }
        FocusRing { visible: card.ringed }
    }
    contentItem: Item {
        implicitHeight: Math.max(48, texts.height, tail.height)
        Column {
            id: texts
            width: tail.x - (tail.width ? 12 : 0)
            anchors.verticalCenter: parent.verticalCenter
            spacing: 4
            Paragraph { text: card.text; font: Theme.titleSmall }
            Paragraph {
                visible: text
                leading: 1.4
                text: card.description
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
        Row {
            id: tail
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            spacing: 8
        }
    }
}
