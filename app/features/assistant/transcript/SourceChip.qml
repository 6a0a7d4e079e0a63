import QtQuick
import Quelta.Assistant

/// Small framed button on the background of a reply.
Pressable {
    id: chip
    property color edge: Theme.strongBorder
    property int lines: 1
    focusPolicy: Qt.TabFocus           // a click doesn't take the focus from the text field

    // measured separately, since the width of wrapped text depends on the chip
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
