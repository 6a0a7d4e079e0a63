import QtQuick
import Quelta.Scan

/// Progress of the scan.
FocusScope {
    id: view
    required property ScanViewModel model

    Announcement {
        text: view.model.state.phase === ScanPhase.Recognizing ? loading.label : ""
    }
    Column {
        anchors {
            left: parent.left
            right: parent.right
            verticalCenter: parent.verticalCenter
            verticalCenterOffset: -bar.height / 2
        }
        RoundPicture {
            objectName: "scan-picture"
            visible: there
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.max(0, Math.min(160, bar.y - loading.height))
            height: width
            radius: 12
            image: view.model.picture
        }
        QueltaLoading {
            id: loading
            width: parent.width
            label: {
                switch (view.model.state.phase) {
                case ScanPhase.Recognizing: return Tr.scan.recognizing
                case ScanPhase.Segmenting: return Tr.scan.segmenting
                case ScanPhase.Refining: return view.model.assistant
                    ? Tr.scan.refiningOpenAi(view.model.assistant)
                    : Tr.scan.refining
                default: return Tr.scan.lookingUp
                }
            }
        }
    }
    CtaBar {
        id: bar
        anchors.bottom: parent.bottom
        primary: QueltaButton {
            objectName: "scan-cancel-button"
            kind: QueltaButton.Outline
            text: Tr.common.cancel
            onClicked: view.model.reset(true)
        }
    }
}
