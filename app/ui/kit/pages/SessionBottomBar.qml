import Quelta.Kit
import QtQuick

/// Bottom bar of a study session.
Item {
    id: bar
    property bool low: false           // with less space around the buttons
    default property alias content: body.data

    width: parent ? parent.width : implicitWidth
    implicitHeight: body.y + body.height + (low ? 8 : 16)
    Divider { }
    Column {
        id: body
        y: bar.low ? 9 : 21
        width: Math.min(parent.width, Theme.measure) - 40
        anchors.horizontalCenter: parent.horizontalCenter
    }
}
