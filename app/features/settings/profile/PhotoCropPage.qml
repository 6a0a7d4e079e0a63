import QtQuick
import Quelta.Settings.Profile

/// Dialog for cropping a photo. Returns the result.
QueltaDialog {
    id: dialog
    required property PhotoCrop model

    measure: Theme.forText(480)
    title: Tr.settings.profile.cropPhoto
    cancelButton { objectName: "crop-cancel"; text: Tr.common.cancel }
    confirmButton { objectName: "crop-done"; text: Tr.common.done; focus: true }
    onRejected: Nav.pop()
    onAccepted: Nav.pop(model.state.cut)

    PhotoCropStage { width: parent.width; height: 320; crop: dialog.model }
    Gap { height: 4 }
    Item {
        width: parent.width
        height: 44
        Row {
            x: -11      // aligns the icons with the photo
            anchors.verticalCenter: parent.verticalCenter
            spacing: 4
            QueltaButton {
                objectName: "crop-rotate-left"
                repeats: true
                kind: QueltaButton.Ghost
                icon.name: "rotate-ccw"
                text: Tr.settings.profile.rotateLeft
                onClicked: dialog.model.turn(3)
            }
            QueltaButton {
                objectName: "crop-rotate-right"
                repeats: true
                kind: QueltaButton.Ghost
                icon.name: "rotate-cw"
                text: Tr.settings.profile.rotateRight
                onClicked: dialog.model.turn(1)
            }
        }
        AuthTextLink {
            objectName: "crop-reset"
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            underlined: false
            text: Tr.settings.reset
            onClicked: dialog.model.reset()
        }
    }
}
