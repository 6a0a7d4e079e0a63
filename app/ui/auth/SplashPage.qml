import QtQuick
import Quelta.Auth

// The same in both themes, since it may be seen before the theme is known.
Rectangle {
    color: "#0A0A0A"

    Column {
        anchors.centerIn: parent
        spacing: 24
        AuthLogo { dark: true }
        ButtonSpinner { anchors.horizontalCenter: parent.horizontalCenter; color: "#FFFFFF" }
    }
}
