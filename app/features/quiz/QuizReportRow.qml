import QtQuick
import Quelta.Quiz

/// A value in the report. Clickable if there are details.
Rectangle {
    id: row
    property string iconName
    property string text
    property string value
    property bool opens: false
    property alias lineKey: line.objectName
    default property alias details: details.data

    property bool expanded: false
    onOpensChanged: expanded = false
    width: parent ? parent.width : implicitWidth
    height: line.height + below.height
    radius: 8
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }

    Pressable {
        id: line
        width: parent.width
        text: row.text + " " + row.value
        readOnly: !row.opens
        horizontalPadding: 16
        verticalPadding: 16
        onClicked: row.expanded = !row.expanded
        Accessible.checkable: row.opens
        Accessible.checked: row.expanded
        background: Item {
            Item {
                width: row.width
                height: row.height
                StateTint { control: line; radius: 8 }
                FocusRing { corner: 8; visible: line.ringed }
            }
        }
        contentItem: Item {
            implicitHeight: Math.max(22, label.implicitHeight)
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: row.iconName
                color: Theme.mutedForeground
            }
            Label {
                id: label
                x: 30
                width: figure.x - x - 12
                anchors.verticalCenter: parent.verticalCenter
                wrapMode: Text.Wrap
                text: row.text
                Accessible.ignored: true
            }
            Label {
                id: figure
                x: parent.width - width - (chevron.visible ? 26 : 0)
                anchors.verticalCenter: parent.verticalCenter
                text: row.value
                font: Theme.titleMedium
                Accessible.ignored: true
            }
            Icon {
                id: chevron
                visible: row.opens
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                name: "chevron-down"
                color: Theme.mutedForeground
                rotation: row.expanded ? 180 : 0
                Behavior on rotation {
                    NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic }
                }
            }
        }
    }
    Item {
        id: below
        y: line.height
        width: parent.width
        height: row.expanded ? details.height + 16 : 0
        clip: true
        Behavior on height {
            NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic }
        }
        Column { id: details; visible: below.height; x: 16; width: parent.width - 32 }
    }
}
