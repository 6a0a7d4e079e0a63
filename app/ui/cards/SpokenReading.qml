import QtQuick
import Quelta.Cards

/// A reading with the read-aloud button and further controls, centred together.
Item {
    property alias text: label.text
    property alias font: label.font
    property alias voice: voice
    default property alias tools: tail.data

    width: parent ? parent.width : implicitWidth
    implicitHeight: Math.max(label.implicitHeight, voice.height)
    Label {
        id: label
        width: parent.width - tail.width - 4
        anchors.verticalCenter: parent.verticalCenter
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        color: Theme.mutedForeground
    }
    Row {
        id: tail
        x: Math.round((label.width + label.contentWidth) / 2) + 4
        anchors.verticalCenter: parent.verticalCenter
        spacing: 4
        ReadAloudButton { id: voice; reading: label.text; size: 28 }
    }
}
