import QtQuick
import Quelta.Assistant

/// Attaches photos or a file. Disabled with an explanation if that isn't possible.
QueltaButton {
    id: button
    required property AttachmentDraft draft

    objectName: "assistant-composer-attach"
    focusPolicy: Qt.TabFocus           // a click doesn't take the focus from the text field
    kind: QueltaButton.GhostCompact
    size: 36
    text: Tr.assistant.attach
    icon.name: "paperclip"
    icon.color: Theme.mutedForeground
    onClicked: source.open("Assistant/AttachSheet")

    function reasonOf(rejection: int, unknownFormat: string): string {
        const reasons = Tr.assistant.attachmentRejection
        switch (rejection) {
        case AttachmentRejection.TooManyImages: return reasons.tooManyImages(5)
        case AttachmentRejection.OneFileOnly: return reasons.oneFileOnly
        case AttachmentRejection.PdfTooLarge: return reasons.pdfTooLarge(20)
        case AttachmentRejection.PdfTooManyPages: return reasons.pdfTooManyPages(50)
        case AttachmentRejection.PdfPagesUnknown: return reasons.pdfPagesUnknown(2, 50)
        case AttachmentRejection.TextTooLarge: return reasons.textTooLarge(200)
        case AttachmentRejection.TextNotUtf8: return reasons.textNotUtf8
        default: return unknownFormat
            ? Tr.scan.unknownFormat(unknownFormat)
            : reasons.unsupportedType
        }
    }
    function askPhotos() {
        if (draft.roomForPhotos)
            photos.open("Kit/FileChooser", { title: Tr.assistant.attachPhotos, several: true })
        else Notices.show(reasonOf(AttachmentRejection.TooManyImages, ""), Notices.Warning)
    }
    function askFile() {
        file.open("Kit/FileChooser", {
            title: Tr.assistant.attachFiles,
            endings: ["pdf", "txt", "md", "csv", "tsv", "json"]
        })
    }
    SheetOpener {
        id: source
        onAnswered: kind => kind === AttachSheet.Photos ? button.askPhotos() : button.askFile()
    }
    SheetOpener { id: photos; onAnswered: files => button.draft.add(files) }
    SheetOpener { id: file; onAnswered: file => button.draft.add([file]) }
}
