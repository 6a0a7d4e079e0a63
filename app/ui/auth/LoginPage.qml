import QtQuick
import Quelta.Auth

AuthBottomAnchored {
    id: page
    required property LoginForm model
    readonly property bool ready: model.canSubmit(email.typed, password.typed)
    function leadTo(location: string) {
        model.keepTypedEmail(email.text)
        Nav.go(location)
    }
    function edited() { model.edited(email.typed, password.typed) }
    function submit() {
        if (ready) model.submit(email.text, password.text, remember.checked)
        // the first incomplete field
        else if (password.typed && !model.busy) email.forceActiveFocus()
    }
    Connections {
        target: page.model
        function onRefused() { password.askAgain() }
        function onOtherAddress() { password.text = "" }
    }

    CardFan { }
    AuthBranding { title: Tr.auth.welcomeBack }
    Gap { height: 24 }
    Paragraph {
        id: reason
        objectName: "login-reason"
        visible: text
        horizontalAlignment: Text.AlignHCenter
        bottomPadding: 16
        text: page.model.offline ? Tr.auth.stillSignedIn + " " + Tr.common.offline
            : page.model.forgotten ? Tr.auth.sessionForgotten
            : page.model.expired ? Tr.auth.sessionEnded
            : page.model.accountDeleted ? Tr.auth.accountDeleted
            : ""
        color: Theme.mutedForeground
        Announcement { text: reason.text }
    }
    Paragraph {
        objectName: "login-resume-email"
        visible: text
        horizontalAlignment: Text.AlignHCenter
        text: page.model.resumableEmail
    }
    AuthRedirectRow {
        controlKey: "login-resume"
        visible: page.model.resumable
        height: implicitHeight + 16
        prompt: Tr.auth.stillSignedIn
        action: Tr.auth.resume
        onClicked: page.model.resume()
    }
    EmailField {
        id: email
        fieldKey: "login-email-input"
        focus: !page.model.email
        movesOn: true
        text: page.model.email
        onTypedChanged: page.edited()
    }
    Gap { height: 16 }
    SecretField {
        id: password
        fieldKey: "login-password-input"
        toggleKey: "login-password-toggle"
        focus: page.model.email
        label: Tr.auth.password
        hint: Tr.auth.password
        onTypedChanged: page.edited()
        onSubmitted: page.submit()
    }
    Gap { height: 16 }
    Item {
        readonly property bool oneLine: remember.implicitWidth + 16 + forgot.implicitWidth <= width
        width: parent.width
        height: oneLine ? Math.max(remember.height, forgot.height) : forgot.y + forgot.height
        AuthCheckboxRow {
            id: remember
            objectName: "login-remember-email"
            width: Math.min(implicitWidth, parent.width)
            text: Tr.auth.rememberEmail
            checked: page.model.remembers
            onClicked: {
                checked = !checked
                if (page.ready) enter.forceActiveFocus()       // Enter is meant for the form
            }
        }
        AuthTextLink {
            id: forgot
            objectName: "login-forgot-password"
            x: parent.oneLine ? parent.width - width : 0
            y: parent.oneLine ? 0 : remember.height
            width: Math.min(implicitWidth, parent.width)
            text: Tr.auth.forgotPassword
            onClicked: page.leadTo("/forgot-password")
        }
    }
    Gap { height: 32 }
    QueltaButton {
        id: enter
        objectName: "login-submit"
        width: parent.width
        text: Tr.auth.signIn
        enabled: page.ready
        busy: page.model.busy
        onClicked: page.submit()
    }
    Gap { height: 16 }
    AuthOrDivider { }
    Gap { height: 16 }
    GoogleSignInButton {
        objectName: "login-google-signin"
        available: page.model.social.available
        busy: page.model.social.busy
        onSignIn: { page.edited(); page.model.social.google() }
    }
    Gap { height: 12 }
    AuthRedirectRow {
        controlKey: "login-goto-signup"
        prompt: Tr.auth.noAccount
        action: Tr.auth.signUp
        onClicked: page.leadTo("/signup")
    }
    Gap { height: 32 }
}
