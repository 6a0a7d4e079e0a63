import Quelta.Kit
import QtQuick
import Quelta.Texts

SocialSignInButton {
    icon.name: "apple"
    text: Tr.auth.continueWithApple
    unavailableText: Tr.auth.appleProdOnly
}
