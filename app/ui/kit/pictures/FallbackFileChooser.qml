import Quelta.Kit
import QtQuick
import QtQuick.Dialogs
import Quelta.Texts

/// For desktops without a file dialog of their own.
Item {
    id: own
    property alias folder: dialog.currentFolder
    required property FileChooser chooser
    // the highlighted row has a light background
    Component.onCompleted: Window.window.palette.highlightedText = Window.window.palette.text
    // otherwise the dialog would stay on top of the next page
    onVisibleChanged: visible ? dialog.open() : dialog.close()

    QtDialogTranslator { words: ({ "File name": Tr.common.fileName, Filter: Tr.common.fileType }) }
    FileDialog {
        id: dialog
        readonly property var pictures: ["png", "jpg", "jpeg", "webp", "gif", "bmp", "tif", "tiff"]
        readonly property var endings: own.chooser.endings.length ? own.chooser.endings : pictures
        title: own.chooser.title
        fileMode: own.chooser.newName ? FileDialog.SaveFile
            : own.chooser.several ? FileDialog.OpenFiles
            : FileDialog.OpenFile
        acceptLabel: own.chooser.newName ? Tr.common.save : Tr.common.open
        rejectLabel: Tr.common.cancel
        nameFilters: own.chooser.newName
            ? ["*." + own.chooser.newName.split(".").pop()]
            : [
                own.chooser.kind
                    + " ("
                    + endings.concat(
                        endings.map(ending => ending.toUpperCase())
                    ).map(ending => "*." + ending).join(" ")
                    + ")"
            ]
        Component.onCompleted: {
            if (own.chooser.newName) currentFile = own.folder + "/" + own.chooser.newName
            open()
        }
        onAccepted: own.chooser.answer(selectedFiles)
        onRejected: if (own.visible) Nav.pop()
    }
}
