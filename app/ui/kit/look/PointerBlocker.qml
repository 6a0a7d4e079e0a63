import Quelta.Kit
import QtQuick

/// Blocks all pointer events for the items below.
MouseArea {
    property bool endsTyping: true     // a click removes the focus from a text field
    anchors.fill: parent
    acceptedButtons: Qt.AllButtons
    hoverEnabled: true
    onWheel: { }
}
