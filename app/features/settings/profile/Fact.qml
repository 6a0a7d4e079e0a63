import QtQuick
import Quelta.Settings.Profile

/// A read-only value of the account.
Column {
    id: fact
    property string label
    property string value
    property string iconName

    spacing: 6
    Label {
        width: parent.width
        elide: Text.ElideRight
        text: fact.label
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    Item {
        width: parent.width
        height: value.height
        Icon {
            id: sign
            visible: name
            anchors.verticalCenter: parent.verticalCenter
            name: fact.iconName
            size: 16
        }
        Label {
            id: value
            x: sign.visible ? 24 : 0
            width: parent.width - x
            wrapMode: Text.WrapAnywhere
            text: fact.value
            font: Theme.bodyLarge
        }
    }
}
