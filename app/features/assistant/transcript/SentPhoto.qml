import QtQuick
import Quelta.Assistant

/// A sent photo. Opens in full size if the file still exists.
Pressable {
    id: tile
    required property sentAttachment photo

    objectName: "assistant-sent-image-" + photo.id
    focusPolicy: Qt.TabFocus           // a click doesn't take the focus from the text field
    width: 96
    height: 96
    enabled: picture.there
    text: picture.missing ? Tr.assistant.attachmentMissing : Tr.assistant.attachmentImageLabel
    onClicked: full.open("Assistant/PhotoPage", { source: photo.source })
    SheetOpener { id: full }
    background: Rectangle {
        radius: 8
        color: Theme.fade(Theme.primaryInk, 0.12)
        FocusRing { visible: tile.ringed }
    }
    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            visible: !picture.there
            name: picture.missing ? "image-off" : "image"
            size: 20
            color: Theme.primaryInk
        }
        PhotoTile { id: picture; anchors.fill: parent; radius: 8; source: tile.photo.source }
    }
}
