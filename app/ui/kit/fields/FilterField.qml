import Quelta.Kit
import QtQuick

/// Compact field above a list, for what it shows: `text` is the current choice.
Pressable {
    id: field
    implicitHeight: Theme.forText(36)
    leftPadding: 12
    rightPadding: 10
    font: Theme.face(13, 600, 0)

    background: FieldFrame {
        StateTint { control: field; radius: 8 }
        FocusRing { visible: field.ringed }
    }
    contentItem: Row {
        spacing: 6
        Label { anchors.verticalCenter: parent.verticalCenter; text: field.text; font: field.font }
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "chevron-down"
            size: 14
            color: Theme.mutedForeground
        }
    }
}
