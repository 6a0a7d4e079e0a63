import QtQuick
import Quelta.Auth

AuthBottomAnchored {
    Spring { }
    AuthBranding { title: Tr.auth.brandTagline }
    Spring { }
    MailCard {
        title: Tr.auth.verifyEmailTitle
        message: Tr.auth.verifyEmailDesc
        hint: Tr.auth.verifyEmailHint
    }
    Spring { weight: 2 }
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
