import QtQuick
import Quelta.Cards

/// Takes a question to the assistant. While there is nothing to ask about yet, a press says so.
QueltaButton {
    id: control
    property var handoff: null
    property string notReadyText

    kind: QueltaButton.Ghost
    text: Tr.quiz.askAi
    icon.name: "sparkles"
    icon.width: 20
    icon.color: handoff ? ink : Theme.fade(Theme.mutedForeground, 0.4)
    onClicked: handoff ? AskAi.ask(control, handoff) : Notices.show(notReadyText)
}
