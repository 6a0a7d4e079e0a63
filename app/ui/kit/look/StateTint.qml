import Quelta.Kit
import QtQuick

/// Lies over a control's fill and answers to pointer, keyboard and press.
Rectangle {
    required property Pressable control

    anchors.fill: parent
    color: control.ink
    opacity: control.tint
    Behavior on opacity { NumberAnimation { duration: Theme.quick } }
}
