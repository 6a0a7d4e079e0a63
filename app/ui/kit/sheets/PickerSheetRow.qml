import Quelta.Kit
import QtQuick

/// Selectable row of a sheet.
Pressable {
    id: row
    property bool selected: false
    property bool multiSelect: false       // multiple choice, with check marks
    property bool singleSelect: selected   // one of several values, not an action
    property string description
    property string note                   // text at the end, such as a number

    readonly property bool filled: selected && !multiSelect
    readonly property color soft: filled ? Theme.fade(Theme.primaryInk, 0.7) : Theme.mutedForeground

    ink: filled ? Theme.primaryInk : Theme.ink
    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(46, label.implicitHeight + 24)
    opacity: enabled || busy ? 1 : 0.4
    padding: 12
    font: description ? Theme.face(15, 600, 0) : Theme.bodyLarge
    Accessible.name: text + (description && ", " + description) + (note && ", " + note)
    Accessible.role: multiSelect ? Accessible.CheckBox
        : singleSelect ? Accessible.RadioButton
        : Accessible.Button
    Accessible.checkable: multiSelect || singleSelect
    Accessible.checked: selected

    background: CardBackground {
        control: row
        color: row.filled ? Theme.primary : Theme.subtleFill
    }
    contentItem: Item {
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            visible: row.icon.name
            name: row.icon.name
            color: row.soft
        }
        Label {
            id: label
            x: row.icon.name ? 26 : 0
            readonly property real room: end.x - x - 8
            width: row.description
                ? Math.min(implicitWidth, Math.max(room / 2, room - 8 - aside.implicitWidth))
                : room
            anchors.verticalCenter: parent.verticalCenter
            wrapMode: row.description ? Text.NoWrap : Text.Wrap
            elide: row.description ? Text.ElideRight : Text.ElideNone
            text: row.text
            font: row.font
            color: row.ink
        }
        Label {
            id: aside
            anchors {
                left: label.right
                leftMargin: 8
                right: end.left
                rightMargin: 8
                verticalCenter: parent.verticalCenter
            }
            visible: row.description
            elide: Text.ElideRight
            text: row.description
            font: Theme.bodySmall
            color: row.soft
        }
        Row {
            id: end
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            spacing: 8
            Label {
                visible: row.note
                anchors.verticalCenter: parent.verticalCenter
                text: row.note
                font: Theme.bodySmall
                color: row.soft
            }
            ButtonSpinner {
                visible: row.busy
                anchors.verticalCenter: parent.verticalCenter
                size: 18
                color: row.soft
            }
            Icon {
                visible: row.multiSelect && row.selected
                anchors.verticalCenter: parent.verticalCenter
                name: "check"
                color: Theme.accent
            }
        }
    }
}
