import QtQuick
import Quelta.Auth

AuthBottomAnchored {
    id: page
    required property ForgotPasswordForm model
    readonly property bool sent: model.state.sentTo !== ""
    topGap: true
    function leadBack() {
        model.keepTypedEmail(email.text)
        Nav.go("/login")
    }

    AuthBranding { title: Tr.auth.forgotPassword }
    Gap { height: 24 }
    Item {
        width: parent.width
        height: page.sent ? confirmation.height : request.height

        component Face: Column {
            width: parent.width
            opacity: enabled ? 1 : 0
            visible: opacity > 0
            Behavior on opacity { NumberAnimation { duration: Theme.time(350) } }
        }

        Face {
            id: request
            enabled: !page.sent
            Paragraph {
                horizontalAlignment: Text.AlignHCenter
                leading: 1.5
                text: Tr.auth.forgotPasswordDesc
                color: Theme.mutedForeground
            }
            Gap { height: 24 }
            EmailField {
                id: email
                fieldKey: "forgot-password-email-input"
                text: page.model.email
                focus: true
                onSubmitted: page.model.submit(text)
            }
            Gap { height: 32 }
            QueltaButton {
                objectName: "forgot-password-submit"
                width: parent.width
                text: Tr.auth.sendResetLink
                enabled: page.model.canSubmit(email.typed)
                busy: page.model.busy
                onClicked: page.model.submit(email.text)
            }
            Gap { height: 12 }
            AuthTextLink {
                objectName: "forgot-password-back-to-login"
                anchors.horizontalCenter: parent.horizontalCenter
                text: Tr.auth.backToLogin
                onClicked: page.leadBack()
            }
        }

        Face {
            id: confirmation
            enabled: page.sent
            MailCard {
                title: Tr.auth.emailSentTitle
                message: Tr.auth.emailSentDesc(page.model.state.sentTo)
                hint: Tr.auth.emailSentHint
                AuthTextLink {
                    objectName: "forgot-password-resend"
                    text: page.model.state.cooldown > 0
                        ? Tr.auth.resendCooldown(page.model.state.cooldown)
                        : Tr.auth.resend
                    enabled: page.model.state.cooldown === 0 && !page.model.busy
                    onClicked: page.model.resend()
                }
            }
            Gap { height: 24 }
            QueltaButton {
                objectName: "forgot-password-back-to-login-sent"
                kind: QueltaButton.Secondary
                width: parent.width
                text: Tr.auth.backToLogin
                onClicked: page.leadBack()
            }
        }
    }
    Gap { height: 32 }
}
