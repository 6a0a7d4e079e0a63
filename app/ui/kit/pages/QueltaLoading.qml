import Quelta.Kit
import QtQuick

/// Spinner with an optional text.
Item {
    property alias label: label.text
    property alias labelKey: label.objectName
    implicitHeight: column.height + 48

    Column {
        id: column
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 480)
        spacing: 24
        ButtonSpinner {
            anchors.horizontalCenter: parent.horizontalCenter
            size: label.text ? 28 : 36
            color: Theme.accent
        }
        Paragraph {
            id: label
            objectName: "async-loading-label"
            visible: text
            horizontalAlignment: Text.AlignHCenter
            color: Theme.mutedForeground
        }
    }
}
