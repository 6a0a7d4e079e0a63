import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Divider between the sign-in by password and the other options.
Item {
    width: parent ? parent.width : 320
    implicitHeight: label.implicitHeight
    component Line: Divider {
        anchors.verticalCenter: parent.verticalCenter
        color: Theme.mutedForeground
        opacity: 0.5
    }
    Line { anchors { left: parent.left; right: label.left; rightMargin: 8 } }
    Label {
        id: label
        anchors.centerIn: parent
        text: Tr.auth.orContinueWith
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    Line { anchors { left: label.right; leftMargin: 8; right: parent.right } }
}
