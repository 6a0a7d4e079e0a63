import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Lets the learner choose a picture. It closes with the address of the file, or with nothing.
ModalLayer {
    id: chooser
    property string title: Tr.scan.pickGallery

    onRejected: Nav.pop()
    Component.onCompleted: desktop.choosePicture(title, Tr.assistant.attachPhotos)

    DesktopFileChooser {
        id: desktop
        onAnswered: file => {
            if (chooser.leaving) return      // another page is on top by now
            file.toString() ? Nav.pop(file) : Nav.pop()
        }
        onMissing: folder => own.setSource("OwnPictureChooser.qml", { folder, title: chooser.title })
    }
    Loader { id: own }
}
