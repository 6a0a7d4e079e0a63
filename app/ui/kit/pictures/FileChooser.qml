import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Lets the learner choose a picture, or a file with one of these endings. It closes with the
/// address of the file, or with nothing; where `several` may be chosen, with a list. With a
/// `newName` it asks where a new file shall lie.
ModalLayer {
    id: chooser
    property string title: Tr.scan.pickGallery
    property var endings: []
    property bool several: false
    property string newName
    readonly property string kind: endings.length
        ? Tr.assistant.attachFiles
        : Tr.assistant.attachPhotos

    onRejected: Nav.pop()
    Component.onCompleted: newName
        ? desktop.place(title, newName)
        : desktop.choose(title, kind, endings, several)
    function answer(files: var) { files.length ? Nav.pop(several ? files : files[0]) : Nav.pop() }

    DesktopFileChooser {
        id: desktop
        // otherwise another page is on top by now
        onAnswered: files => { if (!chooser.leaving) chooser.answer(files) }
        onMissing: folder => own.setSource("FallbackFileChooser.qml", { folder, chooser })
    }
    Loader { id: own }
}
