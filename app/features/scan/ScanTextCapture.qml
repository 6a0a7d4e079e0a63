import QtQuick
import Quelta.Scan

/// Text input for a scan. The text stays if no words were found.
FocusScope {
    id: view
    required property ScanViewModel model
    readonly property scanState state: model.state
    property string judged             // the text that the message is about
    /// Input methods also report changes that change nothing.
    function forget(): void {
        if (message.text && field.text !== judged) model.reset(true)
    }
    LeaveConfirmation { when: field.text.trim() && field.text !== view.model.text }

    QueltaTextArea {
        id: field
        objectName: "scan-text-input"
        TourAnchor.identifier: "scan.text"
        anchors { top: parent.top; topMargin: 8; horizontalCenter: parent.horizontalCenter }
        width: Math.min(parent.width, Theme.measure) - 40
        focus: true
        hint: Tr.scan.textInputHint
        maximumLength: view.model.maximumLength
        room: 20000
        minimumLines: Math.max(3, Math.floor((message.y - 8 - 22 - y) / line))
        maximumLines: minimumLines
        onShortened: Notices.show(Tr.wordForm.tooLong(maximumLength), Notices.Warning)
        Component.onCompleted: {
            text = view.model.text
            view.judged = text
            cursorPosition = text.length
            textChanged.connect(view.forget)
        }
    }
    FieldMessage {
        id: message
        objectName: "scan-text-message"
        anchors { left: field.left; right: field.right; bottom: bar.top; bottomMargin: 8 }
        isError: true
        text: {
            if (view.state.tooLong) return Tr.wordForm.tooLong(view.model.maximumLength)
            if (view.state.phase !== ScanPhase.Empty) return ""
            const nothing = view.state.noMatches ? Tr.scan.noMatches : Tr.scan.textNoText
            if (view.state.inLatin) return nothing + "\n" + Tr.scan.textInLatin
            return view.state.notCheckedCount
                ? nothing + "\n" + Tr.scan.notChecked(view.state.notCheckedCount)
                : nothing
        }
    }
    CtaBar {
        id: bar
        anchors.bottom: parent.bottom
        primary: QueltaButton {
            objectName: "scan-text-submit-button"
            text: Tr.scan.extractButton
            icon.name: "search"
            enabled: field.text.trim()
            onClicked: {
                view.judged = field.text
                view.model.startExtractionFromText(field.text)
                if (view.state.tooLong) field.forceActiveFocus()
            }
        }
    }
}
