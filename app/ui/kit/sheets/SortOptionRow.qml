import Quelta.Kit
import QtQuick

/// A sort order in the menu.
Pressable {
    id: row
    property bool selected: false
    property string mark               // a character instead of the icon

    readonly property real besideText: Theme.titleSmall.pixelSize + 8
    ink: selected ? Theme.primaryInk : Theme.ink
    horizontalPadding: 12
    implicitHeight: Math.max(40, implicitContentHeight + 20)
    Accessible.role: Accessible.MenuItem
    Accessible.checkable: true
    Accessible.checked: selected

    background: Rectangle {
        objectName: row.selected ? "sort-option-selected" : ""
        radius: 8
        color: row.selected ? Theme.primary : "transparent"
        StateTint { control: row; radius: 8 }
        FocusRing { anchors.margins: 0; visible: row.ringed }
    }
    contentItem: Item {
        implicitHeight: label.implicitHeight
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            visible: !row.mark
            name: row.icon.name
            size: 16
            color: row.ink
        }
        Label {
            anchors.verticalCenter: parent.verticalCenter
            text: row.mark
            font: Theme.titleSmall
            color: row.ink
        }
        Label {
            id: label
            x: row.besideText
            anchors.verticalCenter: parent.verticalCenter
            text: row.text
            color: row.ink
        }
    }
}
