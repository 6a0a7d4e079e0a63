import QtQuick
import Quelta.Shell

Pressable {
    id: cell
    property string glyph
    property int count
    property bool current
    ink: current ? Theme.primaryInk : Theme.mutedForeground
    Accessible.role: Accessible.PageTab
    Accessible.name: text
    Accessible.selected: current

    background: Rectangle {
        anchors { fill: parent; margins: 4 }
        radius: height / 2
        color: cell.current ? Theme.primary : "transparent"
        FocusRing { corner: 24; visible: cell.visualFocus }
    }
    contentItem: Item {
        Icon { id: picture; anchors.horizontalCenter: parent.horizontalCenter; y: 10; size: 20; name: cell.glyph; color: cell.ink }
        Label {
            anchors { left: parent.left; right: parent.right; top: picture.bottom; topMargin: 3 }
            horizontalAlignment: Text.AlignHCenter
            text: cell.text; font: Theme.face(9, 600, 0); color: cell.ink; elide: Text.ElideRight
        }
        Rectangle {
            visible: cell.count > 0
            x: picture.x + picture.width + 10 - width; y: picture.y - 6
            width: Math.max(16, number.implicitWidth + 8); height: 16; radius: 8
            color: Theme.secondary
            border { width: 0.5; color: Theme.secondaryInk }
            Label { id: number; anchors.centerIn: parent; text: cell.count; font: Theme.face(10, 700, 0); color: Theme.secondaryInk }
        }
    }
}
