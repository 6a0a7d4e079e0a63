import QtQuick
import Quelta.Scan

/// There is no word to add, or something went wrong.
FocusScope {
    id: view
    required property ScanViewModel model
    readonly property scanState state: model.state
    readonly property bool failed: state.phase === ScanPhase.Error
    readonly property bool photo: model.mode === ScanEntryMode.Image

    QueltaEmptyState {
        objectName: "scan-nothing"
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: bar.visible ? bar.top : parent.bottom }
        iconName: view.failed ? "triangle-alert" : view.photo ? "image" : "file-text"
        title: {
            if (view.failed) return view.state.unreadable ? Tr.scan.ocrFailed : Tr.scan.textExtractFailed
            if (view.state.noMatches) return Tr.scan.noMatches
            return view.photo ? Tr.scan.noText : Tr.scan.textNoText
        }
        message: view.state.notCheckedCount ? Tr.scan.notChecked(view.state.notCheckedCount) : ""
    }
    CtaBar {
        id: bar
        visible: view.failed || view.photo
        anchors.bottom: parent.bottom
        primary: QueltaButton { objectName: "scan-retry-button"; text: Tr.common.tryAgain; icon.name: "refresh-cw"; onClicked: view.model.retryExtraction() }
        secondary: QueltaButton {
            objectName: "scan-input-change"
            kind: QueltaButton.Outline
            text: view.photo ? Tr.scan.chooseOtherPhoto : Tr.scan.editText
            icon.name: view.photo ? "image" : "pencil"
            onClicked: view.model.reset(true)
        }
    }
}
