import QtQuick
import Quelta.Tour

/// Button without a frame, for secondary actions.
Pressable {
    id: control
    ink: Theme.mutedForeground
    font: Theme.face(15, 600, 0)
    implicitHeight: Math.max(44, implicitContentHeight + 16)
    horizontalPadding: 12
    background: Item {
        StateTint { control: control; radius: 8 }
        FocusRing { visible: control.ringed }
    }
    contentItem: Label {
        verticalAlignment: Text.AlignVCenter
        text: control.text
        font: control.font
        color: control.ink
    }
}
