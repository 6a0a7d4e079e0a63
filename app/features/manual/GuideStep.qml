import QtQuick
import Quelta.Manual

/// A step of the instructions with its picture.
Column {
    id: view
    required property var step
    required property string heading
    width: parent ? parent.width : implicitWidth

    Gap { height: 32 }
    Paragraph { text: view.heading; font: Theme.titleMedium; Accessible.role: Accessible.Heading }
    Gap { height: 8 }
    Paragraph { leading: 1.5; text: view.step.body }
    Gap { visible: frame.visible; height: 12 }
    Rectangle {
        id: frame
        visible: !!view.step.picture
        width: parent.width
        height: visible ? Math.round(width / view.step.aspect) : 0
        radius: 12
        color: Theme.subtleFill
        Image {
            id: picture
            objectName: "safari-guide-image-" + view.step.picture
            anchors.fill: parent
            asynchronous: true
            sourceSize { width: frame.width * 2; height: frame.height * 2 }
            source: frame.visible
                ? "qrc:/images/safari-guide/safari-" + view.step.picture + ".webp"
                : ""
            Accessible.role: Accessible.Graphic
            Accessible.name: view.step.shows ?? ""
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
    Gap { visible: view.step.after ?? false; height: 12 }
    Paragraph { visible: view.step.after ?? false; leading: 1.5; text: view.step.after ?? "" }
}
