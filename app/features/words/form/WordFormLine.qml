import QtQuick
import Quelta.Words.Form

/// A field with its label in the margin, or above with large text.
Item {
    id: line
    property alias name: label.text
    property real nameAt: Math.round((44 - Theme.labelLarge.pixelSize * 1.2) / 2)
    property real margin: 180
    default property alias content: body.data

    readonly property bool above: Appearance.textScale >= 1.3
    width: parent ? parent.width : 320
    implicitHeight: body.y + body.height

    Label {
        id: label
        y: line.above ? 0 : line.nameAt
        width: line.above ? line.width : line.margin - 16
        wrapMode: Text.Wrap
        font: Theme.labelLarge
        color: Theme.mutedForeground
        Accessible.ignored: true
    }
    Column {
        id: body
        x: line.above ? 0 : line.margin
        y: line.above ? label.height + 8 : 0
        width: line.width - x
        spacing: 8
    }
}
