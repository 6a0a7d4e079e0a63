import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Opens the desktop's file dialog for an image, or a file with one of the given extensions.
/// Returns its URL, nothing if cancelled, or a list if `several` are allowed. With a `newName` it
/// asks where to save.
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
        // otherwise it would close another page
        onAnswered: files => { if (!chooser.leaving) chooser.answer(files) }
        onMissing: folder => own.setSource("FallbackFileChooser.qml", { folder, chooser })
    }
    Loader { id: own }
}
