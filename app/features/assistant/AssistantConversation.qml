pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Ai
import Quelta.Assistant

/// The conversation with the assistant, or the step that is missing before it. The tab and the
/// sheet above other pages show the same.
FocusScope {
    id: view
    required property AssistantScreen screen
    property bool inSheet: false
    readonly property AssistantViewModel conversation: screen.conversation
    readonly property aiSetupState setup: screen.setup.state
    readonly property bool open: setup.gate === AiSetup.Chat
        && screen.state.ready && !screen.state.searching
    readonly property string sessionId: conversation.state.sessionId
    readonly property alias composer: composer
    readonly property alias transcript: transcript

    // what was sent while its files were being read was meant for the other conversation
    onSessionIdChanged: composer.awaitsFiles = false

    /// Puts a question into the composer. A draft is not replaced without asking, and stays in its
    /// conversation if another one is opened for the question.
    function edit(text: string, files, explanation: string) {
        if (!composer.hasDraft()) return composer.suggest(text, files)
        if (composer.text === text) return composer.focusField()
        replacing.text = text
        replacing.files = files
        replacing.origin = sessionId
        replacing.open("Kit/ConfirmPage", {
            title: Tr.assistant.replaceDraftTitle,
            message: explanation,
            confirmLabel: Tr.assistant.replaceDraftConfirm
        })
    }
    /// The question that this row shows or answers.
    function editQuestion(row: transcriptRow) {
        edit(
            row.question, conversation.filesAskedWith(row.message), Tr.assistant.replaceDraftMessage
        )
    }
    /// A new question, such as that of another page.
    function propose(question: string) {
        edit(question, [], Tr.assistant.replaceDraftByQuestion(question))
    }
    function act(reply: transcriptRow, action: int) {
        switch (action) {
        case ReplyAction.Resend: return conversation.resend()
        case ReplyAction.EnterKey:
        case ReplyAction.ReviewConsent: return screen.setUpAndResend(false)
        case ReplyAction.ChangeKey: return screen.setUpAndResend(true)
        case ReplyAction.OpenSettings: return Nav.push("/settings/ai-model")
        case ReplyAction.ContinueReply: return conversation.send(Tr.aiFailure.continueMessage)
        case ReplyAction.EditQuestion: return editQuestion(reply)
        case ReplyAction.AskInNewChat:
            editQuestion(reply)
            conversation.openFurther()
        }
    }
    function send() {
        conversation.send(composer.text, composer.draft, composer.web)
        composer.write("")
        composer.web = false
        transcript.toEnd()
    }
    ComposerFocus {
        id: writing
        view: view
        composer: composer
        working: view.conversation.state.streaming || view.conversation.state.running
    }
    Connections {
        target: view.screen
        function onAsked(question: string): void {
            if (question || !composer.hasDraft()) view.propose(question)
        }
        function onRestored(text: string, files): void {
            composer.write(text)
            composer.draft.add(files)
        }
    }
    // keys that the focused control doesn't use
    Keys.onPressed: event => {
        if (event.key === Qt.Key_PageUp || event.key === Qt.Key_PageDown) transcript.turn(event)
        else writing.type(event)
    }
    function saveDraft() {
        screen.saveDraft(composer.hasDraft() ? composer.text : "", composer.draft.files)
    }
    Connections {
        target: composer.draft
        function onChanged(): void { view.saveDraft() }
    }
    SheetOpener {
        id: replacing
        property string text
        property var files
        property string origin         // the conversation of the draft
        onAnswered: yes => {
            if (yes) composer.suggest(text, files)
            else if (view.sessionId !== origin) view.conversation.open(origin)
        }
    }

    FileDrop {
        anchors.fill: parent
        enabled: view.open
        z: 1
        onBrought: files => {
            composer.draft.add(files)
            composer.focusField()
        }
    }
    FocusScope {
        anchors.fill: parent
        visible: view.setup.gate !== AiSetup.Chat
        focus: visible
        AssistantGateView { anchors.fill: parent; model: view.screen.setup }
    }
    QueltaLoading { anchors.fill: parent; visible: view.screen.state.searching }
    Item {
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: composer.top }
        visible: view.open
        Transcript {
            id: transcript
            anchors.fill: parent
            screen: view.screen
            undisturbed: composer.blank
            onEdited: question => view.editQuestion(question)
            onWithdrawn: (text, files) => {
                const own = composer.hasDraft() ? composer.text : ""
                composer.write(Array.of(text, own).filter(part => part.trim()).join("\n"))
                composer.draft.add(files)
            }
            onChosen: (reply, action) => view.act(reply, action)
        }
        // beside the replies, where there is room
        ScrollToEndButton {
            x: Math.min(parent.width - width, (parent.width + Theme.measure) / 2) - 12
            anchors { bottom: parent.bottom; bottomMargin: 12 }
            shown: transcript.away
            onClicked: transcript.toEnd()
        }
        WordbookQuestions {
            visible: transcript.empty && view.conversation.state.aboutWordbook
                && !view.conversation.state.unreadable
            onChosen: text => view.propose(text)
        }
        QueltaEmptyState {
            anchors.fill: parent
            visible: transcript.empty && !view.conversation.state.aboutWordbook
                && !view.conversation.state.unreadable
            large: true
            iconName: "sparkles"
            title: Tr.assistant.welcomeTitle
            message: Tr.assistant.welcomeSubtitle
        }
        QueltaEmptyState {
            anchors.fill: parent
            visible: view.conversation.state.unreadable
            large: true
            iconName: "triangle-alert"
            title: Tr.assistant.unreadableTitle
            message: Tr.assistant.unreadableSubtitle
        }
    }
    Composer {
        id: composer
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        visible: view.open
        focus: view.open
        tourAnchorId: view.inSheet ? "" : "assistant.composer"
        provider: view.setup.label
        streaming: view.conversation.state.streaming
        onTextChanged: view.saveDraft()
        onSent: view.send()
        onStopped: view.conversation.stop()
    }
}
