import Quelta.Kit
import QtQuick

/// A consent with a link to the document.
Item {
    id: control
    property alias checked: box.checked
    property alias text: box.text
    property alias controlKey: box.objectName
    property alias linkText: link.text
    property alias linkKey: link.objectName
    property alias address: link.address
    signal clicked()

    width: parent ? parent.width : 320
    implicitHeight: Math.max(box.implicitHeight, link.implicitHeight)
    AuthCheckboxRow { id: box; width: parent.width - link.width - 8; onClicked: control.clicked() }
    PolicyLink { id: link; anchors.right: parent.right }
}
