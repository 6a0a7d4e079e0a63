import Quelta.Kit
import QtQuick

/// A small toggle with a character or icon. `text` is its accessible name.
Pressable {
    id: control
    property bool on: false
    property string mark               // a character instead of the icon

    ink: on ? Theme.primaryInk : Theme.mutedForeground
    tip: text
    implicitWidth: implicitHeight
    implicitHeight: Math.max(34, Theme.bodySmall.pixelSize + 16)
    opacity: enabled ? 1 : 0.4
    Accessible.checkable: true
    Accessible.checked: on

    background: Rectangle {
        radius: 8
        color: control.on ? Theme.primary : "transparent"
        border { width: control.on ? 0 : 1; color: Theme.outline }
        StateTint { control: control; radius: 8 }
        FocusRing { visible: control.ringed }
    }
    contentItem: Item {
        Label {
            anchors.centerIn: parent
            visible: control.mark
            text: control.mark
            font: Theme.face(13, 600, 0)
            color: control.ink
        }
        Icon {
            anchors.centerIn: parent
            visible: !control.mark
            name: control.icon.name
            size: Math.min(Theme.forText(18), control.height - 12)
            color: control.ink
        }
    }
}
