import Quelta.Kit
import QtQuick

/// Rarely needed settings in a collapsible section.
Column {
    id: control
    property string title
    property string controlKey
    property bool initiallyOpen: false
    default property alias content: body.data

    property bool open: initiallyOpen
    Component.onCompleted: open = open  // breaks the binding: later changes only come from the user
    width: parent ? parent.width : implicitWidth
    bottomPadding: 20

    Pressable {
        id: header
        objectName: control.controlKey
        width: parent.width
        implicitHeight: label.implicitHeight + 16
        text: control.title
        onClicked: control.open = !control.open
        Accessible.checkable: true
        Accessible.checked: control.open
        background: Item {
            StateTint { control: header; radius: 8 }
            FocusRing { visible: header.ringed }
        }
        contentItem: Item {
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "chevron-right"
                color: Theme.mutedForeground
                rotation: control.open ? 90 : 0
                Behavior on rotation {
                    NumberAnimation { duration: Theme.time(180); easing.type: Easing.OutQuart }
                }
            }
            Label {
                id: label
                x: 22
                width: parent.width - x
                anchors.verticalCenter: parent.verticalCenter
                wrapMode: Text.Wrap
                text: control.title
                font: Theme.titleSmall
                color: Theme.mutedForeground
            }
        }
    }
    Column { id: body; visible: control.open; width: parent.width }
}
