import QtQuick
import Quelta.Assistant

/// Sources for attachments.
QueltaSheet {
    enum Source { Photos, Files }

    title: Tr.assistant.attachSheetTitle
    spacing: 8
    onRejected: Nav.pop()
    PickerSheetRow {
        objectName: "assistant-attach-photos"
        focus: true
        icon.name: "image"
        text: Tr.assistant.attachPhotos
        onClicked: Nav.pop(AttachSheet.Photos)
    }
    PickerSheetRow {
        objectName: "assistant-attach-files"
        icon.name: "file-text"
        text: Tr.assistant.attachFiles
        description: Tr.assistant.attachFilesDetail
        onClicked: Nav.pop(AttachSheet.Files)
    }
}
