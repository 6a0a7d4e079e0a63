import QtQuick
import Quelta.Shell

Pressable {
    id: control
    property bool current
    ink: current ? Theme.primaryInk : Theme.ink

    focusPolicy: Qt.TabFocus           // a click moves the focus into the tab's page
    implicitHeight: Math.max(36, implicitContentHeight + 12)
    leftPadding: 14
    rightPadding: 4
    font: Theme.face(13, 600, 0)
    Accessible.role: Accessible.PageTab
    Accessible.selected: current

    background: Rectangle {
        radius: 8
        color: control.current ? Theme.primary : "transparent"
        border { width: 1; color: control.current ? Theme.primary : Theme.outline }
        StateTint { control: control; radius: 8 }
        FocusRing { visible: control.ringed }
    }
    contentItem: Item {
        implicitHeight: label.implicitHeight
        Icon {
            id: picture
            anchors.verticalCenter: parent.verticalCenter
            name: control.icon.name
            color: control.current ? Theme.primaryInk : Theme.mutedForeground
        }
        FittingLabel {
            id: label
            x: picture.width + 10
            anchors.verticalCenter: parent.verticalCenter
            room: parent.width - x
            least: 0.92
            text: control.text
            face: control.font
            color: control.ink
        }
    }
}
