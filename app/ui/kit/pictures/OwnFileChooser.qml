import Quelta.Kit
import QtQuick
import QtQuick.Dialogs

/// Stands in on desktops without a window for choosing files.
Item {
    id: own
    property alias folder: dialog.currentFolder
    required property FileChooser chooser

    FileDialog {
        id: dialog
        readonly property var pictures: ["png", "jpg", "jpeg", "webp", "gif", "bmp"]
        title: own.chooser.title
        fileMode: own.chooser.several ? FileDialog.OpenFiles : FileDialog.OpenFile
        nameFilters: [own.chooser.kind + " (" + (own.chooser.endings.length ? own.chooser.endings : pictures).map(ending => "*." + ending).join(" ") + ")"]
        Component.onCompleted: open()
        onAccepted: own.chooser.answer(selectedFiles)
        onRejected: Nav.pop()
    }
}
