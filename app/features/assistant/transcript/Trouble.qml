pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Error message of an incomplete reply, with its actions.
Column {
    id: view
    required property ReplyTrouble trouble
    readonly property int status: trouble.reply.status
    readonly property bool failed: status === ReplyStatus.Failed
    readonly property string title: failed ? trouble.title
        : status === ReplyStatus.Truncated ? Tr.aiFailure.truncatedTitle
        : Tr.assistant.cancelled
    readonly property var labels: ({
        resend: Tr.aiFailure.actionResend, enterKey: Tr.aiFailure.actionEnterKey,
        changeKey: Tr.aiFailure.actionChangeKey, reviewConsent: Tr.aiGate.consentButton,
        openSettings: Tr.aiChat.introButton, editQuestion: Tr.aiFailure.actionEditQuestion,
        askInNewChat: Tr.aiFailure.actionAskInNewChat, continueReply: Tr.aiFailure.actionContinue
    })
    property bool offersActions: false
    signal chosen(string action)

    component Way: QueltaButton {
        property string name
        objectName: "assistant-reply-" + name
        kind: QueltaButton.Outline
        text: view.labels[name] ?? ""
        onClicked: view.chosen(name)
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
                Accessible.role: view.offersActions
                    ? Accessible.AlertMessage
                    : Accessible.StaticText
                leading: 1.5
                text: view.title
                font: Theme.bodyLarge
                color: view.failed && view.trouble.detail ? Theme.ink : Theme.mutedForeground
            }
            Paragraph {
                visible: view.failed && text
                leading: 1.5
                text: view.trouble.detail
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
    }
    Gap { visible: ways.visible; height: 16 }
    ActionPair {
        id: ways
        readonly property list<string> actions: view.offersActions ? view.trouble.actions : []
        visible: actions.length
        stacked: true
        primary: Way {
            name: ways.actions[ways.actions.length > 1 ? 1 : 0] ?? ""
            kind: ways.actions.length > 1 ? QueltaButton.Primary : QueltaButton.Outline
        }
        secondary: ways.actions.length > 1 ? other : null
        Way { id: other; visible: ways.actions.length > 1; name: ways.actions[0] ?? "" }
    }
}
