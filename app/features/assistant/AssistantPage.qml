import QtQuick
import Quelta.Ai
import Quelta.Assistant

/// The assistant in its tab.
QueltaPage {
    id: page
    required property AssistantScreen model
    readonly property bool open: model.setup.state.gate === AiSetup.Chat && !model.state.searching

    title: Tr.assistant.title
    subtitle: model.conversation.state.title
    back: false
    actions: [
        QueltaButton {
            objectName: "assistant-new-session-button"
            focusPolicy: Qt.TabFocus   // a click doesn't take the focus from the text field
            enabled: page.open
            kind: QueltaButton.Ghost
            text: Tr.assistant.sessionNewGeneral
            icon.name: "square-pen"
            onClicked: {
                page.model.conversation.openNew()
                conversation.composer.focusField()
            }
        },
        QueltaButton {
            objectName: "assistant-session-list-button"
            focusPolicy: Qt.TabFocus
            TourAnchor.identifier: "assistant.sessions"
            enabled: page.open
            kind: QueltaButton.Ghost
            text: Tr.assistant.sessionListTitle
            icon.name: "history"
            onClicked: page.model.chooseConversation()
        }
    ]
    AssistantConversation {
        id: conversation
        anchors.fill: parent
        focus: true
        screen: page.model
    }
    Connections {
        target: page.model
        function onEntered(): void {
            if (conversation.composer.blank) page.model.conversation.resumeLastConversation()
        }
        function onChosen(): void { conversation.composer.focusField() }
    }
}
