import Quelta.Kit
import QtQuick

/// Stands where something would be that did not load or does not exist, with what can be done about it at its end.
Rectangle {
    property alias text: label.text
    default property alias actions: end.data

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(52, label.implicitHeight + 24)
    radius: 12
    color: "transparent"
    border { width: 1; color: Theme.outline }
    Label { id: label; x: 16; width: end.x - x - 12; anchors.verticalCenter: parent.verticalCenter; wrapMode: Text.Wrap; color: Theme.mutedForeground }
    Row { id: end; anchors { right: parent.right; rightMargin: 8; verticalCenter: parent.verticalCenter } spacing: 8 }
}
