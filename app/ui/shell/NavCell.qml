import QtQuick
import Quelta.Shell

Pressable {
    id: cell
    property int count
    property bool current
    focusPolicy: Qt.TabFocus           // consistent with the sidebar
    ink: current ? Theme.primaryInk : Theme.mutedForeground
    Accessible.role: Accessible.PageTab
    Accessible.name: count > 0 ? text + ", " + count : text
    Accessible.selected: current

    background: Item {
        Rectangle {
            anchors { fill: parent; margins: 4 }
            radius: height / 2
            color: cell.current ? Theme.primary : "transparent"
            StateTint { control: cell; radius: parent.radius }
            FocusRing { corner: parent.radius; visible: cell.ringed }
        }
    }
    contentItem: Item {
        Icon {
            id: picture
            anchors.horizontalCenter: parent.horizontalCenter
            y: Math.round((parent.height - height - 3 - label.height) / 2)
            size: 20
            name: cell.icon.name
            color: cell.ink
        }
        Label {
            id: label
            anchors {
                left: parent.left
                right: parent.right
                top: picture.bottom
                margins: 6
                topMargin: 3
            }
            horizontalAlignment: Text.AlignHCenter
            elide: Text.ElideRight
            text: cell.text
            font: Theme.face(9, 600, 0)
            color: cell.ink
        }
        Rectangle {
            visible: cell.count > 0
            x: picture.x + picture.width - 6
            y: picture.y - 6
            width: Math.max(16, number.implicitWidth + 8)
            height: Math.max(16, number.implicitHeight)
            radius: height / 2
            color: Theme.secondary
            border { width: 0.5; color: Theme.secondaryInk }
            Label {
                id: number
                anchors.centerIn: parent
                text: cell.count
                font: Theme.face(10, 700, 0)
                color: Theme.secondaryInk
            }
        }
    }
}
