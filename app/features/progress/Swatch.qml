import QtQuick
import Quelta.Progress

/// Entry of a chart legend.
Row {
    property alias color: dot.color
    property alias text: label.text
    spacing: 6
    Rectangle {
        id: dot
        anchors.verticalCenter: parent.verticalCenter
        width: 8
        height: 8
        radius: 4
    }
    Label { id: label; font: Theme.bodySmall; color: Theme.mutedForeground }
}
