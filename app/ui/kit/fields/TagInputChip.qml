import Quelta.Kit
import QtQuick
import Quelta.Texts

/// A removable tag.
Rectangle {
    id: chip
    property alias tag: label.text
    property alias removeKey: cross.objectName
    property alias removeLabel: cross.text
    signal removed()

    implicitWidth: 8 + label.implicitWidth + 4 + 14 + 8
    radius: 4
    color: Theme.fade(Theme.accent, 0.12)

    Label {
        id: label
        x: 8
        width: parent.width - x - 26
        anchors.verticalCenter: parent.verticalCenter
        elide: Text.ElideRight
        font: Theme.face(13, 600, 0)
        color: Theme.accent
    }
    Pressable {
        id: cross
        anchors.right: parent.right
        width: 26
        height: parent.height
        focusPolicy: Qt.TabFocus       // a click doesn't take the focus from the text field
        text: Tr.common.removeTag(chip.tag)
        onClicked: chip.removed()
        background: Item { FocusRing { corner: 4; anchors.margins: 0; visible: cross.ringed } }
        contentItem: Item {
            Icon {
                x: 4
                anchors.verticalCenter: parent.verticalCenter
                name: "x"
                size: 14
                color: Theme.fade(Theme.accent, cross.hovered ? 1 : 0.7)
            }
        }
    }
}
