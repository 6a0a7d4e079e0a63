import QtQuick
import Quelta.Settings.Profile

QueltaPage {
    id: page
    required property ProfileForm model
    readonly property profileState user: model.state

    title: Tr.settings.profile.title
    LeaveConfirmation {
        when: page.user.jlptLevel !== page.user.savedLevel
            || nickname.text.trim() !== page.user.nickname
        saving: page.model.busy
    }
    footer: CtaBar {
        measure: Theme.forText(480)
        primary: QueltaButton {
            objectName: "profile-save-button"
            text: Tr.common.save
            busy: page.model.busy
            onClicked: nickname.save()
        }
    }
    ScrollColumn {
        anchors.fill: parent
        focus: true
        measure: Theme.forText(480) + 40
        topPadding: 8
        bottomPadding: 32

        Item {
            anchors.horizontalCenter: parent.horizontalCenter
            width: avatar.width
            height: avatar.height
            QueltaAvatar {
                id: avatar
                objectName: "profile-avatar"
                size: 112
                enabled: !page.model.avatar.busy
                avatarUrl: page.user.avatarUrl
                nickname: page.user.nickname
                email: page.user.email
                text: Tr.settings.profile.changePhoto
                tip: text
                onClicked: page.model.avatar.start()
            }
            Rectangle {
                visible: page.model.avatar.busy
                anchors.fill: avatar
                radius: width / 2
                color: "#59000000"
                ButtonSpinner { anchors.centerIn: parent; size: 24; color: "#FFFFFF" }
            }
            Rectangle {
                anchors { right: parent.right; bottom: parent.bottom; margins: -2 }
                width: 36
                height: 36
                radius: 18
                color: Theme.surface
                Rectangle {
                    anchors { fill: parent; margins: 3 }
                    radius: 15
                    color: Theme.primary
                    opacity: avatar.enabled ? 1 : 0.6
                    Icon {
                        anchors.centerIn: parent
                        name: "camera"
                        size: 16
                        color: Theme.primaryInk
                    }
                }
            }
        }
        Gap { height: 28 }
        Flow {
            id: facts
            readonly property bool beside: measure.advanceWidth <= (width - spacing) / 2
            readonly property real share: beside ? (width - spacing) / 2 : width
            width: parent.width
            spacing: 24
            TextMetrics { id: measure; text: page.user.email; font: Theme.bodyLarge }
            Fact { width: facts.share; label: Tr.settings.profile.email; value: page.user.email }
            Fact {
                visible: page.user.googleLinked
                width: facts.share
                label: Tr.settings.profile.googleLinkedLabel
                value: "Google"
                iconName: "google"
            }
            Fact {
                visible: page.user.appleLinked
                width: facts.share
                label: Tr.settings.profile.appleLinkedLabel
                value: "Apple"
                iconName: "apple"
            }
        }
        Gap { visible: link.visible; height: 20 }
        GoogleSignInButton {
            id: link
            visible: page.user.passwordSet && !page.user.googleLinked
            objectName: "profile-google-link-button"
            text: Tr.settings.profile.linkGoogle
            available: page.model.google.available
            busy: page.model.google.busy
            onSignIn: page.model.google.start()
        }
        Gap { height: 28 }
        AuthTextField {
            id: nickname
            fieldKey: "profile-nickname-input"
            focus: true
            enabled: !page.model.busy
            label: Tr.settings.profile.nickname
            hint: Tr.settings.profile.nicknamePlaceholder
            // not bound, so that a nickname from another device doesn't replace the input
            property string known
            property string sent  // may be saved without an answer, and changed back since
            readonly property string saved: page.user.nickname
            function save() {
                sent = text.trim()
                page.model.save(text)
            }
            onSavedChanged: {
                if (text === known && saved !== sent) text = saved
                known = saved
                sent = ""
            }
            onSubmitted: save()
        }
        Gap { height: 20 }
        Paragraph { text: Tr.auth.jlptLevel; font: Theme.bodySmall; Accessible.ignored: true }
        Gap { height: 8 }
        AsyncArea { of: page.model }
        JlptLevelField {
            objectName: "profile-jlpt-field"
            enabled: !page.model.busy
            width: parent.width
            text: Tr.auth.jlptLevel
            hint: page.model.status === ViewModel.Failed ? Tr.common.loadFailed : ""
            level: page.user.jlptLevel
            onPicked: level => page.model.chooseLevel(level)
        }
        Gap { height: 28 }
        NavRow {
            objectName: "profile-password-row"
            icon.name: "lock"
            text: page.user.passwordSet
                ? Tr.settings.profile.changePassword
                : Tr.settings.profile.setPassword
            onClicked: Nav.push("/settings/password")
        }
        Gap { height: 12 }
        QueltaButton {
            objectName: "settings-logout-button"
            width: parent.width
            kind: QueltaButton.Outline
            icon.name: "log-out"
            text: Tr.settings.signOut
            onClicked: page.model.signOut()
        }
    }
}
