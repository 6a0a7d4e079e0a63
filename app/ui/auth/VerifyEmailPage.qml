import QtQuick
import Quelta.Auth

AuthPage {
    required property QtObject model

    AuthBranding { title: Tr.auth.brandTagline }
    Gap { height: 48 }
    MailCard {
        title: Tr.auth.verifyEmailTitle
        message: Tr.auth.verifyEmailDesc
        hint: Tr.auth.verifyEmailHint
    }
    Gap { height: 96 }
    QueltaButton { objectName: "verify-back-login"; kind: QueltaButton.Secondary; width: parent.width; text: Tr.auth.backToLogin; onClicked: Nav.go("/login") }
    Gap { height: 32 }
}
