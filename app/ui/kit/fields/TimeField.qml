import Quelta.Kit
import QtQuick

/// Field for a time of day, which opens a picker. `text` is its accessible name.
Pressable {
    id: field
    property int hour
    property int minute
    signal picked(int hour, int minute)

    readonly property string time: String(hour).padStart(2, "0")
        + ":"
        + String(minute).padStart(2, "0")
    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(44, implicitContentHeight + 8)
    horizontalPadding: 12
    opacity: enabled ? 1 : 0.4
    onClicked: picker.open("Kit/TimePickerDialog", { title: text, hour, minute })
    Accessible.name: text ? text + ", " + time : time
    SheetOpener { id: picker; onAnswered: time => field.picked(time.hour, time.minute) }

    background: Rectangle {
        radius: 8
        color: Theme.subtleFill
        StateTint { control: field; radius: 8 }
        FocusRing { visible: field.ringed }
    }
    contentItem: Item {
        implicitHeight: label.implicitHeight
        Label { id: label; anchors.verticalCenter: parent.verticalCenter; text: field.time }
        Icon {
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            name: "clock"
            color: Theme.mutedForeground
        }
    }
}
