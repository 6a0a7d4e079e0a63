import Quelta.Kit
import QtQuick

/// Visual of a switch; the surrounding control handles clicks.
Rectangle {
    id: control
    property bool on: false

    width: 44
    height: 26
    radius: 13
    color: on ? Theme.primary : Theme.subtleFill
    border { width: 1; color: on ? Theme.primary : Theme.outlineVariant }
    Rectangle {
        x: control.on ? 21 : 3
        y: 3
        width: 20
        height: 20
        radius: 10
        color: control.on ? Theme.primaryInk : Theme.mutedForeground
        Behavior on x { NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic } }
    }
}
