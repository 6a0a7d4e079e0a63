import Quelta.Kit
import QtQuick

/// Progress bar from 0 to 1. Assistive technology reads the figures beside it instead.
Rectangle {
    id: bar
    property real value: 0
    property color fill: Theme.accent
    width: parent ? parent.width : implicitWidth
    implicitHeight: 4
    radius: height > 2 ? 4 : 0
    color: Theme.subtleFill
    Rectangle {
        width: parent.width * Math.max(0, Math.min(1, bar.value))
        height: parent.height
        radius: parent.radius
        color: bar.fill
        Behavior on width {
            NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic }
        }
    }
}
