pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Single choice among a few visible options.
Flow {
    id: control
    property var options: []           // each with `value`, `label` and `key`
    property var value
    property bool canDeselect: false   // clicking the selected option deselects it
    signal picked(var value)
    signal deselected()

    width: parent ? parent.width : implicitWidth
    spacing: 8
    Accessible.role: Accessible.Grouping

    Repeater {
        id: chips
        model: control.options.length      // keeps the delegates when a text changes
        Pressable {
            id: chip
            required property int index
            readonly property var option: control.options[index] ?? {}
            readonly property bool selected: option.value === control.value
            objectName: option.key ?? ""
            horizontalPadding: 16
            implicitHeight: Math.max(40, implicitContentHeight + 16)
            text: option.label ?? ""
            ink: selected ? Theme.primaryInk : Theme.mutedForeground
            onClicked: selected && control.canDeselect
                ? control.deselected()
                : control.picked(option.value)
            KeyNavigation.left: chips.itemAt(index - 1)
            KeyNavigation.right: chips.itemAt(index + 1)
            Accessible.role: Accessible.RadioButton
            Accessible.checked: selected
            background: Rectangle {
                objectName: chip.selected ? "option-chip-selected" : ""
                radius: 8
                color: chip.selected ? Theme.primary : "transparent"
                border { width: 1; color: chip.selected ? Theme.primary : Theme.outlineVariant }
                StateTint { control: chip; radius: 8 }
                FocusRing { visible: chip.ringed }
            }
            contentItem: Label {
                verticalAlignment: Text.AlignVCenter
                horizontalAlignment: Text.AlignHCenter
                text: chip.text
                font: Theme.face(13, chip.selected ? 600 : 500, 0)
                color: chip.ink
            }
        }
    }
}
