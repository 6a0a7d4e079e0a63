import Quelta.Kit
import QtQuick

/// Focus ring for keyboard users; place it inside the control. Not shown after a click.
Rectangle {
    property real corner: 8

    anchors { fill: parent; margins: -3 }
    radius: corner + 3
    color: "transparent"
    border { width: 2; color: Theme.accent }
}
