import Quelta.Kit
import QtQuick
import QtQuick.Dialogs
import Quelta.Texts

/// Stands in on desktops without a window for choosing files.
Item {
    property alias folder: dialog.currentFolder
    property alias title: dialog.title

    FileDialog {
        id: dialog
        nameFilters: [Tr.assistant.attachPhotos + " (*.png *.jpg *.jpeg *.webp *.gif *.bmp)"]
        Component.onCompleted: open()
        onAccepted: Nav.pop(selectedFile)
        onRejected: Nav.pop()
    }
}
