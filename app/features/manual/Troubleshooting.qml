pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Manual

/// Collapsible list of known problems.
Rectangle {
    id: panel
    required property string title
    default property alias entries: answers.data
    property bool open
    width: parent ? parent.width : implicitWidth
    height: header.height + (open ? answers.height : 0)
    radius: 8
    color: "transparent"
    border { width: 1; color: Theme.outline }

    Pressable {
        id: header
        objectName: "safari-guide-troubleshooting-toggle"
        width: parent.width
        height: Theme.forText(48)
        text: panel.title
        onClicked: panel.open = !panel.open
        Accessible.checkable: true
        Accessible.checked: panel.open
        background: Item {
            StateTint { control: header; radius: 8 }
            FocusRing { visible: header.ringed }
        }
        contentItem: Item {
            Label {
                x: 16
                anchors.verticalCenter: parent.verticalCenter
                text: panel.title
                font: Theme.titleSmall
            }
            Icon {
                anchors {
                    right: parent.right
                    rightMargin: 14
                    verticalCenter: parent.verticalCenter
                }
                name: panel.open ? "chevron-up" : "chevron-down"
                color: Theme.mutedForeground
            }
        }
    }
    Column {
        id: answers
        visible: panel.open
        x: 16
        y: header.height
        width: parent.width - 32
        bottomPadding: 16
    }
}
