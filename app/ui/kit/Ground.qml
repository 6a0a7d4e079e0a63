import Quelta.Kit
import QtQuick

/// Keeps the pointer, whatever it does, from what lies below. A press on it ends the typing.
MouseArea {
    objectName: "ground"
    anchors.fill: parent
    acceptedButtons: Qt.AllButtons
    hoverEnabled: true
    onWheel: { }
}
