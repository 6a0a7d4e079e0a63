import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Sign-in with Google. If that is unavailable, a click tells why.
QueltaButton {
    property bool available: true
    signal signIn()

    kind: QueltaButton.Outline
    font: Theme.titleSmall
    width: parent ? parent.width : implicitWidth
    icon.name: "google"
    text: Tr.auth.continueWithGoogle
    onClicked: available ? signIn() : Notices.show(Tr.auth.googleProdOnly)
}
