import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Thin scroll bar that widens on hover.
T.ScrollBar {
    id: control
    implicitWidth: 12
    implicitHeight: 12
    padding: 2
    minimumSize: 0.08
    visible: size < 1
    contentItem: Item {
        implicitWidth: 8
        Rectangle {
            anchors { top: parent.top; bottom: parent.bottom; right: parent.right }
            width: control.hovered || control.pressed ? 8 : 4
            radius: width / 2
            color: Theme.ink
            opacity: control.pressed ? 0.45 : control.hovered ? 0.32 : control.active ? 0.22 : 0.12
            Behavior on width { NumberAnimation { duration: Theme.quick } }
            Behavior on opacity { NumberAnimation { duration: Theme.normal } }
        }
    }
}
