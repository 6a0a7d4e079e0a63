import QtQuick
import Quelta.Assistant

/// An attachment of the next message.
Rectangle {
    id: chip
    required property draftAttachment modelData
    required property int index
    readonly property bool photo: modelData.mimeType.startsWith("image/")
    signal removed()

    objectName: "assistant-draft-attachment-" + index
    width: row.width + 8
    height: 48
    radius: 8
    color: Theme.subtleFill
    Row {
        id: row
        x: 4
        height: parent.height
        spacing: 4
        Item {
            visible: chip.photo
            anchors.verticalCenter: parent.verticalCenter
            width: 40
            height: 40
            Accessible.role: Accessible.Graphic
            Accessible.name: Tr.assistant.attachmentImageLabel
            Icon {
                anchors.centerIn: parent
                visible: !picture.there
                name: "image"
                color: Theme.mutedForeground
            }
            PhotoTile {
                id: picture
                anchors.fill: parent
                radius: 6
                source: chip.photo ? chip.modelData.preview : ""
            }
        }
        Row {
            visible: !chip.photo
            anchors.verticalCenter: parent.verticalCenter
            leftPadding: 8
            spacing: 8
            Icon { name: "file-text"; color: Theme.mutedForeground }
            Label {
                width: Math.min(implicitWidth, 200)
                elide: Text.ElideRight
                text: chip.modelData.name
                font: Theme.bodySmall
            }
        }
        QueltaButton {
            objectName: "assistant-draft-attachment-remove-" + chip.index
            anchors.verticalCenter: parent.verticalCenter
            kind: QueltaButton.GhostCompact
            size: 28
            text: Tr.assistant.attachmentRemove
            icon.name: "x"
            icon.width: 16
            icon.color: Theme.mutedForeground
            onClicked: chip.removed()
        }
    }
}
