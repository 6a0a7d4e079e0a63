import Quelta.Kit
import QtQuick

/// Check box with a label; the whole row is clickable. Only signals clicks: the owner keeps the
/// state.
Pressable {
    id: control
    property bool partial: false       // some of several items are selected
    readonly property bool on: checked || partial

    implicitWidth: 26 + label.implicitWidth
    implicitHeight: Math.max(44, label.implicitHeight + 8)
    opacity: enabled ? 1 : 0.4
    font: Theme.labelLarge
    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: checked
    Accessible.checkStateMixed: partial && !checked

    indicator: Rectangle {
        y: Math.round((control.height - height) / 2)
        width: 18
        height: 18
        radius: 4
        color: control.on ? Theme.accent : Theme.surface
        border {
            width: 1
            color: control.on ? Theme.accent
                : control.hovered ? Theme.mutedForeground
                : Theme.outlineVariant
        }
        Icon {
            anchors.centerIn: parent
            name: control.checked ? "check" : "minus"
            size: 14
            stroke: 2
            color: Theme.surface
            visible: control.on
        }
        FocusRing { corner: 4; visible: control.ringed }
    }
    contentItem: Item {
        Label {
            id: label
            x: 26
            width: parent.width - x
            anchors.verticalCenter: parent.verticalCenter
            text: control.text
            font: control.font
            color: Theme.mutedForeground
            wrapMode: Text.Wrap
        }
    }
}
