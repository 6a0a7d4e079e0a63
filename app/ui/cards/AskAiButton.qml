import QtQuick
import Quelta.Cards

/// Takes a question to the assistant. While there is nothing to ask about yet, a press says so.
QueltaButton {
    id: control
    property var handoff: null
    property string notReadyText
    property bool here: false          // above this page instead of in the assistant's tab
    property bool asking: false

    kind: QueltaButton.Ghost
    text: Tr.quiz.askAi
    icon.name: "sparkles"
    icon.width: 20
    icon.color: handoff ? ink : Theme.fade(Theme.mutedForeground, 0.4)
    onClicked: !handoff ? Notices.show(notReadyText)
        : here ? AskAi.askHere(control, handoff)
        : AskAi.ask(control, handoff)
}
