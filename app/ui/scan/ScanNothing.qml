import QtQuick
import Quelta.Scan

/// There is no word to add, or something went wrong.
FocusScope {
    id: view
    required property ScanViewModel model
    readonly property scanState state: model.state
    readonly property bool failed: state.phase === ScanPhase.Error

    QueltaEmptyState {
        objectName: "scan-nothing"
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: bar.visible ? bar.top : parent.bottom }
        iconName: view.failed ? "triangle-alert" : "file-text"
        title: view.failed ? Tr.scan.textExtractFailed : view.state.noMatches ? Tr.scan.noMatches : Tr.scan.textNoText
        message: view.state.notCheckedCount ? Tr.scan.notChecked(view.state.notCheckedCount) : ""
    }
    CtaBar {
        id: bar
        visible: view.failed
        anchors.bottom: parent.bottom
        primary: QueltaButton { objectName: "scan-retry-button"; text: Tr.common.tryAgain; icon.name: "refresh-cw"; onClicked: view.model.retryExtraction() }
        secondary: QueltaButton { objectName: "scan-input-change"; kind: QueltaButton.Outline; text: Tr.scan.editText; icon.name: "pencil"; onClicked: view.model.reset(true) }
    }
}
