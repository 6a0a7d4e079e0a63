import Quelta.Kit
import QtQuick
import Quelta.Texts

SocialSignInButton {
    icon.name: "google"
    text: Tr.auth.continueWithGoogle
    unavailableText: Tr.auth.googleProdOnly
}
