import QtQuick
import Quelta.Settings.Profile

QueltaSheet {
    id: sheet
    required property GoogleLinkForm model

    title: Tr.settings.profile.confirmPasswordTitle
    description: Tr.settings.profile.confirmPasswordHint
    onRejected: Nav.pop()
    SecretField {
        id: password
        focus: true
        fieldKey: "google-link-password-input"
        toggleKey: "google-link-password-toggle"
        label: Tr.auth.password
        refusal: sheet.model.state.passwordWrong ? Tr.settings.profile.passwordIncorrect : ""
        onSubmitted: if (typed) sheet.model.submit(text)
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "google-link-confirm-button"
            text: Tr.common.confirm
            enabled: password.typed
            busy: sheet.model.busy
            onClicked: sheet.model.submit(password.text)
        }
        secondary: QueltaButton {
            objectName: "google-link-cancel-button"
            kind: QueltaButton.Outline
            text: Tr.common.cancel
            enabled: !sheet.model.busy
            onClicked: sheet.rejected()
        }
    }
}
