import QtQuick
import Quelta.Auth

AuthPage {
    id: page
    required property LoginForm model
    readonly property bool ready: model.canSubmit(email.text, password.text) && !model.state.signingIn
    function submit() { if (ready) model.submit(email.text, password.text, remember.checked) }

    AuthBranding { title: Tr.auth.welcomeBack }
    Gap { height: 24 }
    AuthTextField {
        id: email
        objectName: "login-email-input"
        focus: true
        label: Tr.auth.email
        hint: "name@example.com"
        kind: AuthTextField.Email
        text: page.model.state.rememberedEmail
        onSubmitted: password.forceActiveFocus()
    }
    Gap { height: 16 }
    AuthTextField {
        id: password
        objectName: "login-password-input"
        label: Tr.auth.password
        hint: Tr.auth.password
        kind: AuthTextField.Password
        onSubmitted: page.submit()
    }
    Gap { height: 16 }
    Item {
        width: parent.width
        height: remember.height
        AuthCheckboxRow { id: remember; objectName: "login-remember-email"; text: Tr.auth.rememberEmail; checked: page.model.state.rememberedEmail !== "" }
        AuthTextLink { objectName: "login-forgot-password"; anchors.right: parent.right; text: Tr.auth.forgotPassword; onClicked: Nav.go("/forgot-password") }
    }
    Gap { height: 32 }
    QueltaButton {
        objectName: "login-submit"
        width: parent.width
        text: Tr.auth.signIn
        enabled: page.ready
        busy: page.model.state.signingIn
        onClicked: page.submit()
    }
    AuthOrDivider { }
    GoogleSignInButton { objectName: "login-google-signin"; busy: page.model.social.state.googleBusy; onClicked: page.model.social.google() }
    Gap { height: 12 }
    AuthRedirectRow { objectName: "login-goto-signup"; prompt: Tr.auth.noAccount; action: Tr.auth.signUp; onClicked: Nav.go("/signup") }
    Gap { height: 32 }
}
