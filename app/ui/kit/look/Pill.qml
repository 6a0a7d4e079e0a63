import Quelta.Kit
import QtQuick

/// Value in the header of a session, such as the remaining time. Its width is constant.
Rectangle {
    id: pill
    property string iconName
    property alias text: label.text
    property string description: text  // accessible text
    property int digits: 2
    property bool stressed: false      // highlighted, for an achievement

    property color ink: stressed ? Theme.warning : Theme.mutedForeground
    implicitWidth: 26 + Math.ceil(widest.advanceWidth) + 9
    implicitHeight: Math.max(14, label.implicitHeight) + 8
    radius: height / 2
    color: stressed ? Theme.fade(ink, 0.12) : Theme.subtleFill
    border { width: 1; color: stressed ? Theme.fade(ink, 0.4) : Theme.outline }
    TextMetrics {
        id: widest
        font: label.font
        text: "0".repeat(Math.max(pill.digits, pill.text.length))
    }
    Icon {
        x: 8
        anchors.verticalCenter: parent.verticalCenter
        name: pill.iconName
        size: 14
        color: pill.ink
    }
    Label {
        id: label
        anchors { right: parent.right; rightMargin: 9; verticalCenter: parent.verticalCenter }
        font: Theme.face(12, pill.stressed ? 700 : 600, 0)
        color: pill.ink
        Accessible.name: pill.description
    }
}
