import Quelta.Kit
import QtQuick

/// Field whose value is chosen from options, or on a page that opens on click. `text` is its label.
Pressable {
    id: field
    property alias options: picker.options     // each with `value`, `label` and `key`
    property alias current: picker.current
    property string value: picker.label
    property string hint                       // placeholder without a value
    signal picked(var value)

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(44, implicitContentHeight + 16)
    leftPadding: 14
    rightPadding: 12
    opacity: enabled ? 1 : 0.4
    onClicked: if (options.length) picker.choose()
    Accessible.name: text + ", " + (value || hint)
    OptionPicker { id: picker; title: field.text; onPicked: value => field.picked(value) }

    background: FieldFrame {
        StateTint { control: field; radius: 8 }
        FocusRing { visible: field.ringed }
    }
    contentItem: Item {
        implicitHeight: label.implicitHeight
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: field.icon.name
            color: Theme.mutedForeground
        }
        Label {
            id: label
            x: field.icon.name ? 28 : 0
            width: parent.width - x - 24
            anchors.verticalCenter: parent.verticalCenter
            elide: Text.ElideRight
            text: field.value || field.hint
            font: Theme.bodyLarge
            color: field.value ? Theme.ink : Theme.mutedForeground
        }
        Icon {
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            name: "chevron-down"
            size: 16
            color: Theme.mutedForeground
        }
    }
}
