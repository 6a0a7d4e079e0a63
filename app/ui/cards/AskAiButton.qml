import QtQuick
import Quelta.Cards

/// Passes a question to the assistant. Without a question, a click shows a notice.
QueltaButton {
    id: control
    property var handoff: null
    property string notReadyText
    property bool here: false          // in a sheet instead of the assistant's tab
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
