import Quelta.Kit
import QtQuick

/// List card that opens something. Its content stands before the chevron; `text` is the accessible
/// name.
Pressable {
    id: row
    property bool chevron: true
    default property alias content: body.data

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(64, body.childrenRect.height + 24)
    horizontalPadding: 16
    verticalPadding: 12
    tint: !enabled ? 0 : down ? 0.05 : hovered || visualFocus ? 0.025 : 0

    background: CardBackground { control: row; framed: true }
    contentItem: Item {
        Item {
            id: body
            width: parent.width - (row.chevron ? 30 : 0)
            height: childrenRect.height
            anchors.verticalCenter: parent.verticalCenter
        }
        Icon {
            visible: row.chevron
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            name: "chevron-right"
            color: Theme.mutedForeground
        }
    }
}
