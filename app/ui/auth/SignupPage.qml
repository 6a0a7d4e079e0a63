import QtQuick
import Quelta.Auth

AuthPage {
    id: page
    required property SignupForm model
    property int level: 3
    readonly property bool ready: model.canSubmit(email.text, password.text, confirmation.text, privacy.checked, terms.checked) && !model.state.sending

    AuthBranding { title: Tr.auth.createYourAccount }
    Gap { height: 24 }
    AuthTextField {
        id: email
        objectName: "signup-email-input"
        focus: true
        label: Tr.auth.email
        hint: "name@example.com"
        kind: AuthTextField.Email
        message: page.model.state.emailError
        faulty: message !== ""
        onSubmitted: password.forceActiveFocus()
    }
    Gap { height: 16 }
    AuthTextField {
        id: password
        objectName: "signup-password-input"
        label: Tr.auth.password
        hint: Tr.auth.minPassword
        kind: AuthTextField.NewPassword
        message: page.model.state.passwordError || Tr.auth.passwordRule
        faulty: page.model.state.passwordError !== "" || (text !== "" && !page.model.isGoodPassword(text))
        onSubmitted: confirmation.forceActiveFocus()
    }
    Gap { height: 16 }
    AuthTextField {
        id: confirmation
        objectName: "signup-password-confirm-input"
        label: Tr.auth.passwordConfirm
        hint: Tr.auth.passwordConfirm
        kind: AuthTextField.NewPassword
        message: text !== "" && text !== password.text ? Tr.auth.passwordMismatch : ""
        faulty: true
    }
    Gap { height: 16 }
    JlptSelector { keys: "signup"; level: page.level; onChosen: level => page.level = level }
    Gap { height: 16 }
    ConsentCheckboxRow { id: terms; objectName: "signup-terms-checkbox"; text: Tr.auth.termsAgree; policy: PolicyLink.Terms }
    Gap { height: 8 }
    ConsentCheckboxRow { id: privacy; objectName: "signup-privacy-checkbox"; text: Tr.auth.privacyAgree; policy: PolicyLink.Privacy }
    Gap { height: 32 }
    QueltaButton {
        objectName: "signup-submit"
        width: parent.width
        text: Tr.auth.createAccount
        enabled: page.ready
        busy: page.model.state.sending
        onClicked: page.model.submit(email.text, password.text, page.level)
    }
    AuthOrDivider { }
    GoogleSignInButton { objectName: "signup-google-signin"; busy: page.model.social.state.googleBusy; onClicked: page.model.social.google() }
    Gap { height: 12 }
    AuthRedirectRow { objectName: "signup-goto-login"; prompt: Tr.auth.hasAccount; action: Tr.auth.signIn; onClicked: Nav.go("/login") }
    Gap { height: 32 }
}
