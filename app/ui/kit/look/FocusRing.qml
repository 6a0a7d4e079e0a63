import Quelta.Kit
import QtQuick

/// Shows which control the keyboard moves: put it inside the control's box. A click leaves no ring.
Rectangle {
    property real corner: 8

    anchors { fill: parent; margins: -3 }
    radius: corner + 3
    color: "transparent"
    border { width: 2; color: Theme.accent }
}
