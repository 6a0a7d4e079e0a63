import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Signs in with an account at Google. Where that can't work, a press says why.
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
