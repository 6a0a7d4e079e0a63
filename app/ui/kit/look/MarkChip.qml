import Quelta.Kit
import QtQuick

/// Small square with an icon or character.
Rectangle {
    id: chip
    property string iconName
    property alias text: label.text

    implicitWidth: Math.max(implicitHeight, label.implicitWidth + 8)
    implicitHeight: Math.max(24, label.font.pixelSize + 8)
    radius: 4
    color: Theme.cardSurface
    border { width: 1; color: Theme.strongBorder }
    Icon {
        anchors.centerIn: parent
        visible: !chip.text
        name: chip.iconName
        size: 16
        color: Theme.mutedForeground
    }
    Label {
        id: label
        anchors.centerIn: parent
        font: Theme.face(16, 600, 0)
        color: Theme.mutedForeground
    }
}
