import Quelta.Kit
import QtQuick

/// Keeps the pointer, whatever it does, from what lies below.
MouseArea {
    property bool endsTyping: true     // when it is pressed
    anchors.fill: parent
    acceptedButtons: Qt.AllButtons
    hoverEnabled: true
    onWheel: { }
}
