import QtQuick
import Quelta.Scan

/// Result of adding the words.
FocusScope {
    id: view
    required property ScanViewModel model
    readonly property scanState state: model.state

    QueltaEmptyState {
        objectName: "scan-summary"
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: bar.top }
        iconName: "circle-check"
        title: Tr.scan.wordsAdded(view.state.addedCount)
        message: Array.of(
            view.state.skippedCount ? Tr.scan.duplicatesSkipped(view.state.skippedCount) : "",
            view.state.reviewSkippedCount
                ? Tr.scan.reviewSkipped(view.state.reviewSkippedCount)
                : "",
            view.state.failedCount ? Tr.scan.addFailed(view.state.failedCount) : "",
            view.state.waitingCount ? Tr.scan.addedLater(view.state.waitingCount) : ""
        ).filter(line => line).join("\n")
        QueltaButton {
            objectName: "scan-add-failed-button"
            visible: view.state.failedCount || view.state.waitingCount
            kind: QueltaButton.Outline
            text: Tr.common.tryAgain
            icon.name: "refresh-cw"
            busy: view.model.busy
            onClicked: view.model.addMissing()
        }
    }
    CtaBar {
        id: bar
        anchors.bottom: parent.bottom
        primary: QueltaButton {
            objectName: "scan-done-button"
            text: Tr.common.done
            onClicked: Nav.pop()
        }
        secondary: QueltaButton {
            objectName: "scan-again-button"
            kind: QueltaButton.Outline
            text: view.model.mode === ScanEntryMode.Image
                ? Tr.scan.scanAnother
                : Tr.scan.textAnother
            icon.name: "search"
            enabled: !view.model.busy
            onClicked: view.model.reset()
        }
    }
}
