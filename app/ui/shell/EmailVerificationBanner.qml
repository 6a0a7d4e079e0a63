import QtQuick
import Quelta.Shell

/// Reminder to verify the email address. Can be dismissed.
Item {
    id: banner
    property bool needed
    property bool dismissed

    property real shown: needed && !dismissed ? 1 : 0
    Behavior on shown { NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic } }
    height: (card.height + 8) * shown
    opacity: shown
    visible: shown > 0

    QueltaNoticeCard {
        id: card
        y: 8
        width: Math.min(parent.width, Theme.measure) - 40
        anchors.horizontalCenter: parent.horizontalCenter
        variant: Notices.Warning
        text: Tr.auth.verifyEmailTitle
        dismissible: true
        dismissKey: "email-banner-dismiss"
        onDismissed: banner.dismissed = true
    }
}
