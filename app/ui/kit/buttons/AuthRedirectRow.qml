import Quelta.Kit
import QtQuick

/// A question with a link to another page: "New here? Create an account".
Item {
    id: control
    property alias prompt: prompt.text
    property alias action: link.text
    property alias controlKey: link.objectName
    signal clicked()

    width: parent ? parent.width : implicitWidth
    implicitWidth: row.implicitWidth
    implicitHeight: row.implicitHeight
    Row {
        id: row
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: 4
        Label {
            id: prompt
            color: Theme.mutedForeground
            anchors.verticalCenter: parent.verticalCenter
        }
        AuthTextLink {
            id: link
            underlined: false
            implicitHeight: prompt.implicitHeight + 8
            onClicked: control.clicked()
        }
    }
}
