import Quelta.Kit
import QtQuick

/// Small status label.
Rectangle {
    property alias text: label.text

    implicitWidth: label.implicitWidth + 8
    implicitHeight: label.font.pixelSize + 4
    radius: 4
    color: Theme.secondary
    border { width: 1; color: Theme.outline }
    Label {
        id: label
        anchors.centerIn: parent
        font: Theme.face(10, 700, 0)
        color: Theme.secondaryInk
    }
}
