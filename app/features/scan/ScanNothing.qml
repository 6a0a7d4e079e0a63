import QtQuick
import Quelta.Scan

/// Result of a scan without words, or its failure.
FocusScope {
    id: view
    required property ScanViewModel model
    readonly property scanState state: model.state
    readonly property bool failed: state.phase === ScanPhase.Error
    readonly property bool photo: model.mode === ScanEntryMode.Image

    QueltaEmptyState {
        objectName: "scan-nothing"
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: bar.top }
        iconName: view.failed ? "triangle-alert" : "image"
        title: {
            if (view.state.japaneseUnavailable) return Tr.common.japaneseUnavailable
            if (view.failed)
                return view.state.unreadable ? Tr.scan.ocrFailed : Tr.scan.textExtractFailed
            return view.state.noMatches ? Tr.scan.noMatches : Tr.scan.noText
        }
        message: {
            if (view.state.japaneseUnavailable) return Tr.common.japaneseUnavailableHint
            if (view.state.offline) return Tr.common.offline
            if (view.state.unknownFormat) return Tr.scan.unknownFormat(view.state.unknownFormat)
            return view.state.notCheckedCount ? Tr.scan.notChecked(view.state.notCheckedCount) : ""
        }
    }
    CtaBar {
        id: bar
        anchors.bottom: parent.bottom
        primary: QueltaButton {
            objectName: "scan-retry-button"
            text: Tr.common.tryAgain
            icon.name: "refresh-cw"
            onClicked: view.model.retryExtraction()
        }
        secondary: QueltaButton {
            objectName: "scan-input-change"
            kind: QueltaButton.Outline
            text: view.photo ? Tr.scan.chooseOtherPhoto : Tr.scan.editText
            icon.name: view.photo ? "image" : "pencil"
            onClicked: view.model.reset(true)
        }
    }
}
