import Quelta.Kit
import QtQuick

/// Shadow of a rounded rectangle; place it inside that.
SteadyBorderImage {
    property real radius: 8
    property real blur: 12
    property real strength: 0.18
    property real drop: 4
    readonly property real edge: Math.ceil(radius) + 2 * blur

    z: -1
    anchors { fill: parent; margins: -blur; topMargin: drop - blur; bottomMargin: -drop - blur }
    source: "image://shadow/" + radius + "/" + blur + "/" + strength
    border { left: edge; top: edge; right: edge; bottom: edge }
}
