import QtQuick
import Quelta.Settings

/// The current account. Opens the profile.
CardRow {
    id: card
    property string avatarUrl
    property string nickname
    property string email

    implicitHeight: Math.max(80, names.height + 32)
    text: nickname || email
    Accessible.description: nickname ? email : ""
    Item {
        width: parent.width
        height: Math.max(48, names.height)
        QueltaAvatar {
            anchors.verticalCenter: parent.verticalCenter
            text: Tr.settings.profile.avatarLabel
            avatarUrl: card.avatarUrl
            nickname: card.nickname
            email: card.email
        }
        Column {
            id: names
            x: 64
            width: parent.width - x
            anchors.verticalCenter: parent.verticalCenter
            spacing: 4
            Label {
                width: parent.width
                elide: Text.ElideRight
                text: card.text
                font: Theme.titleSmall
            }
            Label {
                visible: card.nickname
                width: parent.width
                elide: Text.ElideRight
                text: card.email
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
    }
}
