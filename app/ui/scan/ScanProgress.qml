import QtQuick
import Quelta.Scan

/// Says what is done with the text at the moment.
FocusScope {
    id: view
    required property ScanViewModel model

    QueltaLoading {
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: bar.top }
        label: view.model.state.phase === ScanPhase.Segmenting ? Tr.scan.segmenting : Tr.scan.lookingUp
    }
    CtaBar {
        id: bar
        anchors.bottom: parent.bottom
        primary: QueltaButton { objectName: "scan-cancel-button"; kind: QueltaButton.Outline; text: Tr.common.cancel; onClicked: view.model.reset() }
    }
}
