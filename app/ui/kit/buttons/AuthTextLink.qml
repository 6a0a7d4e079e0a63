import Quelta.Kit
import QtQuick

/// A text link. Shown as muted text while disabled.
Pressable {
    id: control
    property bool underlined: true

    font: Theme.face(14, 600, 0)
    ink: enabled ? Theme.accent : Theme.mutedForeground
    implicitWidth: label.implicitWidth
    implicitHeight: Math.max(44, label.implicitHeight)
    Accessible.role: Accessible.Link

    contentItem: Label {
        id: label
        verticalAlignment: Text.AlignVCenter
        text: control.text
        font {
            family: control.font.family
            pixelSize: control.font.pixelSize
            weight: control.font.weight
            underline: control.underlined
        }
        color: control.ink
        wrapMode: Text.Wrap
        opacity: control.down ? 0.7 : control.hovered ? 0.85 : 1
        FocusRing {
            anchors {
                topMargin: Math.round((parent.height - parent.contentHeight) / 2) - 3
                bottomMargin: anchors.topMargin
            }
            corner: 1
            visible: control.ringed
        }
    }
    HoverHandler { cursorShape: Qt.PointingHandCursor }
}
