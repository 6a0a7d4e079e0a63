import QtQuick
import Quelta.Scan

QueltaPage {
    id: page
    required property ScanViewModel model
    readonly property int phase: model.state.phase
    readonly property bool undecided: phase === ScanPhase.Preview && !model.busy
    readonly property bool photo: model.mode === ScanEntryMode.Image

    title: photo ? Tr.scan.title : Tr.scan.textTitle
    actions: [
        QueltaButton {
            objectName: "scan-source-button"
            visible: page.phase === ScanPhase.Preview
            kind: QueltaButton.Ghost
            text: Tr.scan.sourceTextAction
            icon.name: "file-text"
            onClicked: sheets.open("Scan/SourceTextSheet", { model: page.model })
        },
        QueltaButton {
            objectName: "scan-discard-button"
            visible: page.phase === ScanPhase.Preview
            enabled: page.undecided
            kind: QueltaButton.Ghost
            text: Tr.scan.discard
            icon.name: "trash-2"
            onClicked: question.ask()
        }
    ]
    SheetOpener { id: sheets }
    LeaveQuestion {
        id: question
        when: page.undecided
        title: Tr.scan.discardTitle
        message: Tr.scan.discardBody
        confirmLabel: Tr.scan.discard
        cancelLabel: Tr.quiz.keepGoing     // the Korean word for "cancel" is that for "discard" too
        onAgreed: page.model.reset()
    }

    Loader {
        anchors.fill: parent
        focus: true
        readonly property string view: {
            switch (page.phase) {
            case ScanPhase.Idle: return page.photo ? "ScanCapture" : "ScanTextCapture"
            case ScanPhase.Preview: return "ScanPreview"
            case ScanPhase.Empty:
            case ScanPhase.Error: return "ScanNothing"
            case ScanPhase.Done: return "ScanSummary"
            default: return "ScanProgress"
            }
        }
        onViewChanged: setSource(view + ".qml", { model: page.model, focus: true })
        onLoaded: parent.focus = true   // the button in the header that had the focus may be gone
    }
}
