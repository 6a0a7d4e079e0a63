import QtQuick
import Quelta.Settings.Profile

QueltaPage {
    id: page
    required property PasswordForm model
    readonly property bool changing: model.state.passwordSet
    readonly property bool ready: model.isGood(next.typed)
        && confirmation.typed === next.typed
        && (!changing || current.typed !== "")
    function submit() { if (ready) model.submit(current.text, next.text) }

    title: changing ? Tr.password.changeTitle : Tr.password.setTitle
    footer: CtaBar {
        measure: Theme.forText(480)
        primary: QueltaButton {
            objectName: "change-password-submit"
            text: page.changing ? Tr.password.submitChange : Tr.password.submitSet
            enabled: page.ready
            busy: page.model.busy
            onClicked: page.submit()
        }
    }
    LeaveConfirmation {
        when: current.typed || next.typed || confirmation.typed
        saving: page.model.busy
    }
    ScrollColumn {
        anchors.fill: parent
        enabled: !page.model.busy
        focus: true
        measure: Theme.forText(480) + 40
        topPadding: 8
        bottomPadding: 32
        spacing: 16

        SecretField {
            id: current
            visible: page.changing
            focus: page.changing
            fieldKey: "change-password-current-input"
            toggleKey: "change-password-current-toggle"
            label: Tr.password.currentPassword
            movesOn: true
            refusal: page.model.state.currentWrong ? Tr.password.invalidCurrent : ""
        }
        SecretField {
            id: next
            focus: !page.changing
            fieldKey: "change-password-new-input"
            toggleKey: "change-password-new-toggle"
            label: Tr.password.newPassword
            hint: Tr.auth.minPassword
            movesOn: true
            message: Tr.auth.passwordRule
            messageIsError: typed !== "" && !page.model.isGood(typed)
        }
        SecretField {
            id: confirmation
            fieldKey: "change-password-confirm-input"
            toggleKey: "change-password-confirm-toggle"
            label: Tr.password.newPasswordConfirm
            steady: true
            message: typed !== "" && typed !== next.typed ? Tr.auth.passwordMismatch : ""
            messageIsError: true
            onSubmitted: page.submit()
        }
    }
}
