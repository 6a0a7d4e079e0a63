pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Auth

// The same in both themes, since it may be seen before the theme is known.
Rectangle {
    id: page
    required property Starting model
    color: "#0A0A0A"

    Column {
        id: sign
        anchors.centerIn: parent
        spacing: 24
        AuthLogo { dark: true }
        ButtonSpinner { anchors.horizontalCenter: parent.horizontalCenter; color: "#FFFFFF" }
    }
    OnDemand {
        anchors { top: sign.bottom; topMargin: 32; horizontalCenter: parent.horizontalCenter }
        width: Math.min(parent.width - 40, 360)
        fills: false
        needed: page.model.state.keychainSilent
        Column {
            Paragraph {
                objectName: "splash-keychain"
                horizontalAlignment: Text.AlignHCenter
                leading: 1.5
                text: Tr.openAiKey.reasonSilent
                color: "#A3A3A3"
                Accessible.role: Accessible.AlertMessage
            }
            Gap { height: 24 }
            QueltaButton {
                objectName: "splash-signin"
                width: parent.width
                text: Tr.auth.signIn
                onClicked: page.model.signIn()
            }
        }
    }
}
