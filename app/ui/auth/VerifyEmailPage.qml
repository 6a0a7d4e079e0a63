import QtQuick
import Quelta.Auth

AuthBottomAnchored {
    id: page
    required property SignupForm model
    FlexibleSpacer { }
    AuthBranding { title: Tr.auth.brandTagline }
    Gap { height: 12 }
    FlexibleSpacer { }
    MailCard {
        title: Tr.auth.verifyEmailTitle
        message: (page.model.email ? page.model.email + "\n" : "") + Tr.auth.verifyEmailDesc
        hint: Tr.auth.verifyEmailHint
    }
    Gap { height: 12 }
    FlexibleSpacer { weight: 2 }
    QueltaButton {
        objectName: "verify-back-login"
        kind: QueltaButton.Secondary
        width: parent.width
        text: Tr.auth.backToLogin
        focus: true
        onClicked: Nav.go("/login")
    }
    Gap { height: 32 }
}
