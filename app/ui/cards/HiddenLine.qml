import QtQuick
import Quelta.Cards

/// A line of the answer, blurred until it is revealed.
Item {
    id: line
    property bool revealed
    property alias text: label.text
    property alias color: label.color

    width: parent ? parent.width : implicitWidth
    implicitHeight: label.implicitHeight

    Label {
        id: label
        width: line.width
        wrapMode: Text.Wrap
        font: Theme.bodySmall
        opacity: line.revealed ? 1 : 0
        Accessible.ignored: !line.revealed
        Behavior on opacity { NumberAnimation { duration: Theme.normal } }
    }
    BlurredText {
        anchors { fill: label; margins: -margin }
        text: label.text
        font: label.font
        color: label.color
        opacity: line.revealed ? 0 : 0.4
        visible: opacity
        Behavior on opacity { NumberAnimation { duration: Theme.normal } }
    }
}
