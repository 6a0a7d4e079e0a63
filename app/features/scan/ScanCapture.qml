import QtQuick
import Quelta.Scan

/// Takes the picture that is searched for words: chosen, copied or dropped here.
FocusScope {
    id: view
    required property ScanViewModel model

    Keys.onPressed: event => {
        if (event.matches(StandardKey.Paste)) model.startExtractionFromClipboard()
    }
    SheetOpener { id: gallery; onAnswered: file => view.model.startExtraction(file) }

    DropArea {
        id: place
        anchors { fill: parent; bottomMargin: bar.height }
        keys: ["text/uri-list"]
        onDropped: drop => view.model.startExtraction(drop.urls[0])

        Rectangle {
            visible: place.containsDrag
            anchors { fill: parent; margins: 20 }
            radius: 16
            color: Theme.fade(Theme.accent, 0.08)
            border { width: 2; color: Theme.accent }
        }
        QueltaEmptyState {
            objectName: "scan-capture"
            anchors.fill: parent
            large: true
            iconName: "scan-text"
            title: Tr.scan.captureHint
        }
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
