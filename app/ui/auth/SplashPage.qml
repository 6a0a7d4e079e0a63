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
        needed: page.model.state.keychainSilent || page.model.state.offline
        Column {
            Paragraph {
                objectName: "splash-reason"
                horizontalAlignment: Text.AlignHCenter
                leading: 1.5
                text: page.model.state.offline ? Tr.common.offline : Tr.openAiKey.reasonSilent
                color: "#A3A3A3"
                Accessible.role: Accessible.AlertMessage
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
