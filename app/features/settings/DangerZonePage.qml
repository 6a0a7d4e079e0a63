pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings

/// Irreversible actions.
QueltaPage {
    id: page
    required property DangerZone model
    property Item chosen               // the button whose action is running

    component Explanation: Paragraph { leading: 1.5; color: Theme.mutedForeground }
    component Deed: QueltaButton {
        width: parent.width
        kind: QueltaButton.Destructive
        enabled: !page.model.busy || page.chosen === this
        busy: page.model.busy && page.chosen === this
        onClicked: page.chosen = this
    }

    title: Tr.settings.dangerZone
    ScrollColumn {
        anchors.fill: parent
        focus: true
        measure: Theme.forText(520)
        topPadding: 8
        bottomPadding: 24
        Rectangle {
            width: parent.width
            height: actions.height + 40
            radius: 12
            color: Theme.fade(Theme.error, Theme.dark ? 0.08 : 0.04)
            border { width: 1; color: Theme.fade(Theme.error, 0.4) }
            Column {
                id: actions
                x: 20
                y: 20
                width: parent.width - 40
                spacing: 16
                Explanation { text: Tr.settings.resetDesc }
                Deed {
                    objectName: "settings-reset-button"
                    text: Tr.settings.resetTitle
                    icon.name: "rotate-ccw"
                    onClicked: page.model.reset()
                }
                Divider { color: Theme.fade(Theme.error, 0.2) }
                Explanation { text: Tr.settings.deleteAccountDesc }
                Deed {
                    objectName: "danger-delete-account-button"
                    text: Tr.settings.deleteAccount
                    icon.name: "trash-2"
                    onClicked: page.model.deleteAccount()
                }
            }
        }
    }
}
