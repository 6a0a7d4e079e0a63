import QtQuick
import Quelta.Scan

/// Selects the picture for a scan: from a file or the clipboard.
FocusScope {
    id: view
    required property ScanViewModel model

    SheetOpener { id: gallery; onAnswered: file => view.model.startExtraction([file]) }

    QueltaEmptyState {
        objectName: "scan-capture"
        anchors { fill: parent; bottomMargin: bar.height }
        large: true
        iconName: "scan-text"
        title: Tr.scan.captureHint
    }
    CtaBar {
        id: bar
        anchors.bottom: parent.bottom
        tourAnchorId: "scan.pick"
        primary: QueltaButton {
            objectName: "scan-gallery-button"
            focus: true
            text: Tr.scan.pickGallery
            icon.name: "image"
            enabled: !gallery.asking
            onClicked: gallery.open("Kit/FileChooser")
        }
        secondary: QueltaButton {
            objectName: "scan-clipboard-button"
            kind: QueltaButton.Outline
            text: Tr.words.addFromClipboard
            icon.name: "clipboard-paste"
            onClicked: view.model.startExtractionFromClipboard()
        }
    }
}
