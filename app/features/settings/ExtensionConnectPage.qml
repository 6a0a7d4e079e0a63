import QtQuick
import Quelta.Settings

QueltaPage {
    id: page
    required property ExtensionConnect model
    readonly property extensionConnectState request: model.state
    readonly property bool finished: request.approved || request.expired

    // with spaces, so that screen readers spell it
    readonly property string spelled: Array.from(request.userCode).join(" ")

    component Name: Paragraph {
        topPadding: 24
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    component Hint: Paragraph { topPadding: 8; leading: 1.5; color: Theme.mutedForeground }

    title: Tr.extensionConnect.title
    BackHandler { when: page.model.busy }
    AsyncView {
        anchors.fill: parent
        of: page.model
        ScrollColumn {
            anchors.fill: parent
            visible: !page.finished
            focus: true
            measure: Theme.forText(520)
            topPadding: 8
            bottomPadding: 24
            Paragraph { leading: 1.5; text: Tr.extensionConnect.description; font: Theme.bodyLarge }
            Name { text: Tr.extensionConnect.codeLabel }
            TextEdit {
                objectName: "extension-connect-code"
                topPadding: 4
                readOnly: true
                selectByMouse: true
                text: page.request.userCode
                font: Theme.headlineLarge
                color: Theme.ink
                selectionColor: Theme.primary
                selectedTextColor: Theme.primaryInk
                Accessible.role: Accessible.StaticText
                Accessible.name: page.spelled
            }
            Hint { text: Tr.extensionConnect.codeHint }
            Name { text: Tr.extensionConnect.accountLabel }
            Paragraph {
                objectName: "extension-connect-account"
                topPadding: 4
                text: page.request.account
                font: Theme.titleSmall
            }
            Hint { topPadding: 24; text: Tr.extensionConnect.permissions }
            Paragraph {
                objectName: "extension-connect-error"
                visible: page.request.approvalFailed
                topPadding: 16
                leading: 1.5
                text: Tr.extensionConnect.approveFailed
                color: Theme.error
            }
        }
        QueltaEmptyState {
            anchors.fill: parent
            visible: page.finished
            iconName: page.request.approved ? "circle-check" : "clock"
            title: page.request.approved
                ? Tr.extensionConnect.approved
                : Tr.extensionConnect.expired
            message: page.request.approved
                ? Tr.extensionConnect.returnToSafari
                : Tr.extensionConnect.restart
        }
    }
    footer: [
        CtaBar {
            visible: !page.finished
            primary: QueltaButton {
                objectName: "extension-connect-approve"
                text: Tr.extensionConnect.approve
                Accessible.description: Tr.extensionConnect.codeLabel + ": " + page.spelled
                busy: page.model.busy
                enabled: page.request.pending
                onClicked: page.model.approve()
            }
            secondary: QueltaButton {
                objectName: "extension-connect-cancel"
                kind: QueltaButton.Outline
                text: Tr.common.cancel
                enabled: !page.model.busy
                onClicked: Nav.pop()
            }
        },
        CtaBar {
            visible: page.finished
            primary: QueltaButton {
                objectName: "extension-connect-approve"
                text: Tr.common.done
                onClicked: Nav.pop()
            }
        }
    ]
}
