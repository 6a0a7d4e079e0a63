import Quelta.Kit
import QtQuick

/// Placeholder for a single item that is loading, failed or missing, with an optional action.
Rectangle {
    id: row
    property alias text: label.text
    property bool loading: false
    default property alias actions: end.data

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(52, label.implicitHeight + 24)
    radius: 12
    color: "transparent"
    border { width: 1; color: Theme.outline }
    ButtonSpinner {
        visible: row.loading
        x: 16
        anchors.verticalCenter: parent.verticalCenter
        size: 16
        color: Theme.mutedForeground
    }
    Label {
        id: label
        x: row.loading ? 40 : 16
        width: end.x - x - 12
        anchors.verticalCenter: parent.verticalCenter
        wrapMode: Text.Wrap
        color: Theme.mutedForeground
    }
    Row {
        id: end
        anchors { right: parent.right; rightMargin: 8; verticalCenter: parent.verticalCenter }
        spacing: 8
    }
}
