import QtQuick
import Quelta.Assistant

/// A small framed button on the grey of a reply: it lies on the card's surface, or its frame would
/// vanish.
Pressable {
    id: chip
    property color edge: Theme.strongBorder
    property int lines: 1

    // not the width of the label: that of a text that breaks follows the chip's
    readonly property real natural: Math.ceil(measure.implicitWidth) + 24
    width: parent ? Math.min(natural, parent.width) : natural
    Label {
        id: measure
        visible: false
        text: chip.text
        font: chip.font
        Accessible.ignored: true
    }
    horizontalPadding: 12
    verticalPadding: 8
    implicitHeight: Math.max(36, label.implicitHeight + 16)
    font: Theme.face(13, 600, 0)
    background: Rectangle {
        radius: 8
        color: Theme.cardSurface
        border { width: 1; color: chip.edge }
        opacity: chip.enabled ? 1 : 0.4
        StateTint { control: chip; radius: 8 }
        FocusRing { visible: chip.ringed }
    }
    contentItem: Label {
        id: label
        verticalAlignment: Text.AlignVCenter
        wrapMode: chip.lines > 1 ? Text.Wrap : Text.NoWrap
        maximumLineCount: chip.lines
        elide: Text.ElideRight
        text: chip.text
        font: chip.font
        color: chip.ink
        opacity: chip.enabled ? 1 : 0.4
    }
}
