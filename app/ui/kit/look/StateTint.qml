import Quelta.Kit
import QtQuick

/// Overlay of a control for hover, focus and press.
Rectangle {
    required property Pressable control

    anchors.fill: parent
    color: control.ink
    opacity: control.tint
    Behavior on opacity { NumberAnimation { duration: Theme.quick } }
}
