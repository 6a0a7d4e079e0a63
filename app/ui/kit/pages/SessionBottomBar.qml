import Quelta.Kit
import QtQuick

/// Bottom bar of a study session.
Item {
    default property alias content: body.data

    width: parent ? parent.width : implicitWidth
    implicitHeight: 1 + 20 + body.height + 16
    Divider { }
    Column {
        id: body
        y: 21
        width: Math.min(parent.width, Theme.measure) - 40
        anchors.horizontalCenter: parent.horizontalCenter
    }
}
