import QtQuick
import Quelta.Words

/// Stands for what is not there: it is on its way, did not come, or can be asked for.
Rectangle {
    id: row
    property alias text: label.text
    property bool loading: false
    property alias action: button.text     // empty when nothing can be done
    property alias actionKey: button.objectName
    property alias busy: button.busy
    signal acted()

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(52, label.height + 24)
    radius: 12
    color: "transparent"
    border { width: 1; color: Theme.outline }
    ButtonSpinner { visible: row.loading; x: 16; anchors.verticalCenter: parent.verticalCenter; size: 16; color: Theme.mutedForeground }
    Label {
        id: label
        x: row.loading ? 40 : 16
        width: (button.visible ? button.x : row.width) - x - 8
        anchors.verticalCenter: parent.verticalCenter
        wrapMode: Text.Wrap
        color: Theme.mutedForeground
    }
    QueltaButton { id: button; visible: text; kind: QueltaButton.Chip; anchors { right: parent.right; rightMargin: 8; verticalCenter: parent.verticalCenter } onClicked: row.acted() }
}
