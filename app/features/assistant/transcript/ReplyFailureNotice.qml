pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Error message of an incomplete reply, with its actions.
Column {
    id: view
    required property ReplyFailure failure
    readonly property int status: failure.reply.status
    readonly property bool failed: status === ReplyStatus.Failed
    readonly property string title: failed ? failure.title
        : status === ReplyStatus.Truncated ? Tr.aiFailure.truncatedTitle
        : Tr.assistant.cancelled
    property bool offersActions: false
    property bool fresh: false         // the learner was waiting for the reply
    signal chosen(int action)
    function labelOf(action: int): string {
        switch (action) {
        case ReplyAction.Resend: return Tr.aiFailure.actionResend
        case ReplyAction.EnterKey: return Tr.aiFailure.actionEnterKey
        case ReplyAction.ChangeKey: return Tr.aiFailure.actionChangeKey
        case ReplyAction.ReviewConsent: return Tr.aiGate.consentButton
        case ReplyAction.OpenSettings: return Tr.aiChat.introButton
        case ReplyAction.EditQuestion: return Tr.aiFailure.actionEditQuestion
        case ReplyAction.AskInNewChat: return Tr.aiFailure.actionAskInNewChat
        case ReplyAction.ContinueReply: return Tr.aiFailure.actionContinue
        default: return ""
        }
    }

    component ActionButton: QueltaButton {
        property int replyAction: ReplyAction.None
        objectName: "assistant-reply-" + view.failure.nameOf(replyAction)
        focusPolicy: Qt.TabFocus       // a click doesn't take the focus from the text field
        kind: QueltaButton.Outline
        text: view.labelOf(replyAction)
        onClicked: view.chosen(replyAction)
    }
    Row {
        width: parent.width
        spacing: 8
        Icon {
            y: 3
            name: view.failed ? "triangle-alert"
                : view.status === ReplyStatus.Truncated ? "info"
                : "ban"
            size: 16
            color: view.failed && Theme.dark ? Theme.warning : Theme.mutedForeground
        }
        Column {
            width: parent.width - 24
            Paragraph {
                Announcement {
                    text: view.failed && view.fresh
                        ? Array.of(view.title, view.failure.detail).filter(part => part).join("\n")
                        : ""
                }
                leading: 1.5
                text: view.title
                font: Theme.bodyLarge
                color: view.failed && view.failure.detail ? Theme.ink : Theme.mutedForeground
            }
            Paragraph {
                visible: view.failed && text
                leading: 1.5
                text: view.failure.detail
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
    }
    Gap { visible: pair.visible; height: 16 }
    ActionPair {
        id: pair
        readonly property list<int> actions: view.offersActions ? view.failure.actions : []
        visible: actions.length
        stacked: true
        primary: ActionButton {
            replyAction: pair.actions[pair.actions.length > 1 ? 1 : 0] ?? ReplyAction.None
            kind: pair.actions.length > 1 ? QueltaButton.Primary : QueltaButton.Outline
        }
        secondary: pair.actions.length > 1 ? other : null
        ActionButton {
            id: other
            visible: pair.actions.length > 1
            replyAction: pair.actions[0] ?? ReplyAction.None
        }
    }
}
