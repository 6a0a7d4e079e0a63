import QtQuick
import Quelta.Writing

/// Replaces a canvas until handwriting recognition is ready, and offers the download.
Item {
    id: gate
    property int phase: download.phase
    objectName: "handwriting-model-gate"
    implicitHeight: column.height + 48

    HandwritingDownload { id: download }
    component Line: Paragraph {
        horizontalAlignment: Text.AlignHCenter
        leading: 1.5
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }

    Column {
        id: column
        anchors.centerIn: parent
        width: Math.min(gate.width - 48, 360)
        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "pen-line"
            size: 48
            color: Theme.accent
        }
        Gap { height: 16 }
        Line { text: Tr.handwriting.modelTitle; font: Theme.titleMedium; color: Theme.ink }
        Gap { height: 4 }
        Line { text: Tr.handwriting.modelBody }
        Gap { height: 16 }
        QueltaButton {
            objectName: "handwriting-model-download"
            visible: gate.phase === HandwritingDownload.Idle
            anchors.horizontalCenter: parent.horizontalCenter
            icon.name: "download"
            text: Tr.handwriting.modelDownload
            onClicked: download.offer()
        }
        Column {
            visible: gate.phase === HandwritingDownload.Downloading
            width: parent.width
            spacing: 8
            ButtonSpinner { anchors.horizontalCenter: parent.horizontalCenter; size: 28 }
            Line { text: Tr.handwriting.modelDownloading }
        }
        Column {
            visible: gate.phase === HandwritingDownload.Failed
            width: parent.width
            spacing: 8
            Line { text: Tr.handwriting.modelFailed; color: Theme.error }
            QueltaButton {
                objectName: "handwriting-model-retry"
                anchors.horizontalCenter: parent.horizontalCenter
                kind: QueltaButton.Outline
                text: Tr.common.tryAgain
                onClicked: download.offer()
            }
        }
    }
}
