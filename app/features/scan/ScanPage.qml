pragma ComponentBehavior: Bound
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
            onClicked: question.when ? question.ask() : page.model.reset()
        }
    ]
    SheetOpener { id: sheets }
    LeaveConfirmation {
        id: question
        when: page.undecided && page.model.state.addableCount > 0
        title: Tr.scan.discardTitle
        message: Tr.scan.discardBody
        confirmLabel: Tr.scan.discard
        // in Korean, the default label would be ambiguous: the same word means "discard"
        cancelLabel: Tr.quiz.keepGoing
        onAgreed: page.model.reset()
    }

    // a picture can be dropped or pasted unless there is one whose words would get lost
    readonly property bool empty: photo && (phase === ScanPhase.Idle || phase === ScanPhase.Empty
        || phase === ScanPhase.Error || (phase === ScanPhase.Done && !model.busy))
    Keys.onPressed: event => {
        if (empty && event.matches(StandardKey.Paste)) model.startExtractionFromClipboard()
    }
    FileDrop {
        anchors.fill: parent
        enabled: page.empty
        onBrought: files => page.model.startExtraction(files)
    }

    component Place: LazyLoader { anchors.fill: parent }
    Place { needed: page.photo && page.phase === ScanPhase.Idle; ScanCapture { model: page.model } }
    Place {
        needed: !page.photo && (page.phase === ScanPhase.Idle || page.phase === ScanPhase.Empty)
        ScanTextCapture { model: page.model }
    }
    Place {
        needed: page.phase > ScanPhase.Idle && page.phase < ScanPhase.Preview
        ScanProgress { model: page.model }
    }
    Place { needed: page.phase === ScanPhase.Preview; ScanPreview { model: page.model } }
    Place {
        needed: page.phase === ScanPhase.Error || (page.photo && page.phase === ScanPhase.Empty)
        ScanNothing { model: page.model }
    }
    Place { needed: page.phase === ScanPhase.Done; ScanSummary { model: page.model } }
}
