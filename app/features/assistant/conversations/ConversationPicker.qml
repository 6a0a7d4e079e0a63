import QtQuick
import Quelta.Assistant

/// Choice among conversations about the same subject. Returns a key, or an empty text for a new
/// one.
QueltaSheet {
    id: sheet
    required property QtObject model

    tall: true
    spacing: 8
    bottomPadding: 0
    title: Tr.assistant.sessionPickTitle
    onRejected: Nav.pop()
    QueltaButton {
        objectName: "assistant-session-new"
        focus: true
        width: parent.width
        kind: QueltaButton.Outline
        text: Tr.assistant.sessionNew
        icon.name: "plus"
        onClicked: Nav.pop("")
    }
    ConversationList { sheet: sheet; model: sheet.model }
}
