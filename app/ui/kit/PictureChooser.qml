import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Lets the learner choose a picture. It closes with the address of the file, or with nothing.
ModalLayer {
    id: chooser
    onRejected: Nav.pop()
    Component.onCompleted: desktop.choosePicture(Tr.scan.pickGallery, Tr.assistant.attachPhotos)

    DesktopFileChooser {
        id: desktop
        onAnswered: file => file.toString() ? Nav.pop(file) : Nav.pop()
        onMissing: folder => own.setSource("OwnPictureChooser.qml", { folder })
    }
    Loader { id: own }
}
