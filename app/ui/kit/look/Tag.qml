import Quelta.Kit
import QtQuick

/// Small label, such as a level or state. Its background is tinted in its colour. Long texts are
/// elided.
Rectangle {
    id: tag
    property alias text: label.text
    property string iconName
    property color ink: Theme.mutedForeground

    implicitWidth: label.x + label.implicitWidth + 8
    implicitHeight: Math.max(14, label.implicitHeight) + 8
    radius: 4
    color: Qt.colorEqual(ink, Theme.mutedForeground) ? Theme.subtleFill : Theme.fade(ink, 0.12)
    Icon {
        x: 8
        anchors.verticalCenter: parent.verticalCenter
        visible: name
        name: tag.iconName
        size: 14
        color: tag.ink
    }
    Label {
        id: label
        x: tag.iconName ? 26 : 8
        width: tag.width - x - 8
        elide: Text.ElideRight
        anchors.verticalCenter: parent.verticalCenter
        font: Theme.labelLarge
        color: tag.ink
    }
}
