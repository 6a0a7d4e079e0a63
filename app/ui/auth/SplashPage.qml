pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Auth

// The theme is only applied once there is text to read: usually the page disappears before that.
Rectangle {
    id: page
    required property SplashViewModel model
    readonly property bool tells: model.state.keychainSilent || model.state.offline
        || model.state.signingOut
    readonly property bool dark: Theme.dark || !tells
    color: dark ? "#0A0A0A" : Theme.surface

    Column {
        id: sign
        anchors.centerIn: parent
        spacing: 24
        AuthLogo { dark: page.dark }
        ButtonSpinner {
            anchors.horizontalCenter: parent.horizontalCenter
            color: page.dark ? "#FFFFFF" : Theme.ink
        }
    }
    LazyLoader {
        anchors { top: sign.bottom; topMargin: 32; horizontalCenter: parent.horizontalCenter }
        width: Math.min(parent.width - 40, 360)
        fills: false
        needed: page.tells
        Column {
            Paragraph {
                id: reason
                objectName: "splash-reason"
                horizontalAlignment: Text.AlignHCenter
                leading: 1.5
                text: page.model.state.signingOut ? Tr.auth.signingOut
                    : page.model.state.offline ? Tr.common.offline
                    : Tr.openAiKey.reasonSilent
                color: Theme.mutedForeground
                Announcement { text: reason.text }
            }
            Gap { height: 24 }
            QueltaButton {
                objectName: "splash-signin"
                visible: page.model.state.keychainSilent
                width: parent.width
                text: Tr.auth.signIn
                onClicked: page.model.signIn()
            }
        }
    }
}
