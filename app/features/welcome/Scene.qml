import QtQuick
import Quelta.Welcome

/// Illustration of a welcome page, 480 x 208 scaled to the available space, with a round icon.
Item {
    id: scene
    property string icon
    property real grown: 1
    property point disc: Qt.point(312, 180)      // centre of the icon
    default property alias cards: cards.data

    implicitWidth: 480 * grown
    implicitHeight: 208 * grown
    Item { id: cards; anchors.fill: parent }
    Rectangle {
        x: Math.round(scene.disc.x * scene.grown - width / 2)
        y: Math.round(scene.disc.y * scene.grown - height / 2)
        width: 52
        height: 52
        radius: 26
        color: Theme.surface
        Rectangle { anchors { fill: parent; margins: 4 } radius: 22; color: Theme.primary }
        Icon { anchors.centerIn: parent; name: scene.icon; size: 20; color: Theme.primaryInk }
    }
}
