import Quelta.Kit
import QtQuick

/// A titled group of settings.
Column {
    id: section
    property string title
    property bool compact: false
    property string infoText           // help text of the section
    property string infoKey
    default property alias content: body.data

    width: parent ? parent.width : implicitWidth
    bottomPadding: compact ? 8 : 20
    spacing: 8

    Label {
        visible: section.compact
        text: section.title
        font: Theme.bodySmall
        color: Theme.mutedForeground
        Accessible.role: Accessible.Heading
    }
    Row {
        visible: !section.compact
        height: Math.max(overline.height, info.visible ? info.height : 0)
        SectionOverline {
            id: overline
            anchors.verticalCenter: parent.verticalCenter
            text: section.title
        }
        Gap { implicitWidth: 4 }
        InfoButton {
            id: info
            visible: section.infoText
            objectName: section.infoKey
            title: section.title
            explanation: section.infoText
        }
    }
    Column { id: body; width: parent.width }
}
