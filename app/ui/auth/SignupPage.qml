import QtQuick
import Quelta.Auth

AuthBottomAnchored {
    id: page
    required property SignupForm model
    property int level: 3
    readonly property bool ready: model.canSubmit(
        email.typed, password.typed, confirmation.typed, agreements.privacyAgreed,
        agreements.termsAgreed
    )

    FlexibleSpacer { }
    AuthBranding { title: Tr.auth.createYourAccount }
    Gap { height: 16 }
    EmailField {
        id: email
        fieldKey: "signup-email-input"
        readOnly: page.model.busy
        text: page.model.email
        focus: !page.model.email
        movesOn: true
        refusal: page.model.state.emailError
    }
    Gap { height: 16 }
    SecretField {
        id: password
        fieldKey: "signup-password-input"
        readOnly: page.model.busy
        focus: page.model.email
        toggleKey: "signup-password-toggle"
        label: Tr.auth.password
        hint: Tr.auth.minPassword
        movesOn: true
        refusal: page.model.state.passwordError
        message: Tr.auth.passwordRule
        messageIsError: typed !== "" && !page.model.isGoodPassword(typed)
    }
    Gap { height: 16 }
    SecretField {
        id: confirmation
        fieldKey: "signup-password-confirm-input"
        readOnly: page.model.busy
        toggleKey: "signup-password-confirm-toggle"
        label: Tr.auth.passwordConfirm
        hint: Tr.auth.passwordConfirm
        movesOn: true
        steady: true
        message: typed !== "" && typed !== password.typed ? Tr.auth.passwordMismatch : ""
        messageIsError: true
    }
    Gap { height: 16 }
    JlptSelector { keyPrefix: "signup"; level: page.level; onChosen: level => page.level = level }
    Gap { height: 16 }
    Agreements {
        id: agreements
        keyPrefix: "signup"
        onCompleted: if (page.ready) submit.forceActiveFocus()
    }
    Gap { height: 32 }
    QueltaButton {
        id: submit
        objectName: "signup-submit"
        width: parent.width
        text: Tr.auth.createAccount
        enabled: page.ready
        busy: page.model.busy
        onClicked: page.model.submit(email.text, password.text, page.level)
    }
    Gap { height: 12 }
    AuthOrDivider { }
    Gap { height: 12 }
    GoogleSignInButton {
        objectName: "signup-google-signin"
        available: page.model.social.available
        busy: page.model.social.busy
        onSignIn: page.model.social.google()
    }
    Gap { height: 12 }
    AuthRedirectRow {
        controlKey: "signup-goto-login"
        prompt: Tr.auth.hasAccount
        action: Tr.auth.signIn
        onClicked: { page.model.keepTypedEmail(email.text); Nav.go("/login") }
    }
    Gap { height: 32 }
}
