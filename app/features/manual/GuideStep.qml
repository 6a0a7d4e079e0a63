import QtQuick
import Quelta.Manual

/// A step of the instructions with its picture.
Column {
    id: view
    required property string heading
    required property string body
    property string picture            // part of its file name
    property real aspect: 1            // of the picture: width to height
    property string shows              // describes the picture
    property string after              // text below the picture
    width: parent ? parent.width : implicitWidth

    Gap { height: 32 }
    Paragraph { text: view.heading; font: Theme.titleMedium; Accessible.role: Accessible.Heading }
    Gap { height: 8 }
    Paragraph { leading: 1.5; text: view.body }
    Gap { visible: frame.visible; height: 12 }
    Rectangle {
        id: frame
        visible: view.picture
        width: parent.width
        height: visible ? Math.round(width / view.aspect) : 0
        radius: 12
        color: Theme.subtleFill
        Image {
            id: picture
            objectName: "safari-guide-image-" + view.picture
            anchors.fill: parent
            asynchronous: true
            sourceSize { width: frame.width * 2; height: frame.height * 2 }
            source: frame.visible
                ? "qrc:/images/safari-guide/safari-" + view.picture + ".webp"
                : ""
            Accessible.role: Accessible.Graphic
            Accessible.name: view.shows
        }
        Rectangle {
            anchors.fill: parent
            radius: 12
            color: "transparent"
            border { width: 1; color: Theme.outline }
        }
        QueltaLoading { visible: picture.status === Image.Loading; anchors.fill: parent }
        Paragraph {
            visible: picture.status === Image.Error
            anchors.centerIn: parent
            horizontalAlignment: Text.AlignHCenter
            text: Tr.manual.safari.imageUnavailable
            color: Theme.mutedForeground
        }
    }
    Gap { visible: view.after; height: 12 }
    Paragraph { visible: text; leading: 1.5; text: view.after }
}
