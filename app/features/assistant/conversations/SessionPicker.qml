pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Choice among conversations about the same subject. Returns a key, or an empty text for a new
/// one.
QueltaSheet {
    id: sheet
    property var sessions: []

    tall: true
    spacing: 8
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
    Gap { height: 1 }
    Repeater {
        model: sheet.sessions
        SessionRow {
            required property chatSessionMeta modelData
            session: modelData
            onClicked: Nav.pop(session.key)
        }
    }
}
