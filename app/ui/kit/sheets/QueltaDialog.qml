import Quelta.Kit
import QtQuick

/// Base of all dialogs: optional icon, title, content and two buttons.
ModalLayer {
    id: dialog
    property string title
    property string iconName
    property real measure: Theme.forText(272)    // preferred width of the content
    property color iconColor: Theme.error
    default property alias content: body.data
    property alias cancelButton: cancel
    property alias confirmButton: confirm
    signal accepted()

    readonly property real room: Math.min(width - 32 - 48, measure)
    Accessible.role: Accessible.Dialog
    Accessible.name: title
    Keys.onPressed: event => text.turn(event)      // while its buttons have the focus

    Rectangle {
        anchors.centerIn: parent
        width: dialog.room + 48
        height: Math.min(24 + column.height + 16 + buttons.height + 24, dialog.height - 48)
        radius: 12
        color: Theme.surface
        border { width: 1; color: Theme.outline }
        opacity: dialog.shown
        scale: 0.96 + 0.04 * dialog.shown
        Shadow { radius: 12; blur: 32; strength: 0.22; drop: 12 }
        PointerBlocker { }
        ScrollArea {
            id: text
            anchors { fill: parent; topMargin: 24; bottomMargin: 24 + buttons.height + 16 }
            contentHeight: column.height
            Column {
                id: column
                x: 24
                width: dialog.room
                Icon {
                    visible: dialog.iconName
                    anchors.horizontalCenter: parent.horizontalCenter
                    name: dialog.iconName
                    size: 40
                    color: dialog.iconColor
                }
                Gap { visible: dialog.iconName; height: 16 }
                Paragraph {
                    horizontalAlignment: Text.AlignHCenter
                    text: dialog.title
                    font: Theme.titleMedium
                }
                Gap { height: dialog.iconName ? 6 : 16 }
                Column { id: body; width: parent.width }
            }
        }
        Row {
            id: buttons
            anchors {
                bottom: parent.bottom
                bottomMargin: 24
                horizontalCenter: parent.horizontalCenter
            }
            spacing: 8
            readonly property real half: (dialog.room - spacing) / 2
            readonly property real tall: Math.max(48, cancel.implicitHeight, confirm.implicitHeight)
            QueltaButton {
                id: cancel
                kind: QueltaButton.Outline
                horizontalPadding: 8
                width: parent.half
                height: parent.tall
                onClicked: dialog.rejected()
            }
            QueltaButton {
                id: confirm
                horizontalPadding: 8
                width: parent.half
                height: parent.tall
                onClicked: dialog.accepted()
            }
        }
    }
}
