import QtQuick
import Quelta.Settings.Assistant

/// Settings of the assistant.
QueltaPage {
    id: page
    required property AssistantSettings model
    readonly property bool busy:
        model.busy || (model.backup.busy && !model.backup.state.transferring)

    title: Tr.settings.aiAssistant
    LeaveConfirmation { when: page.model.state.dirty }
    BackHandler { when: page.busy }
    Rectangle {
        objectName: "ai-settings-action-loading"
        parent: page
        z: 1
        anchors.fill: parent
        visible: page.busy
        opacity: visible ? 1 : 0
        color: Theme.fade(Theme.scrim, 0.2)
        // delayed, so that short operations don't cause flicker
        Behavior on opacity { NumberAnimation { duration: Theme.normal } }
        PointerBlocker { }
        CardFrame {
            anchors.centerIn: parent
            width: 72
            height: 72
            ButtonSpinner { anchors.centerIn: parent; size: 28; color: Theme.accent }
        }
    }

    ScrollColumn {
        anchors.fill: parent
        focus: !page.model.leadsToBackup
        topPadding: 8
        bottomPadding: 24
        PrivacySection { TourAnchor.identifier: "ai-model.privacy"; model: page.model }
        ModelSection { TourAnchor.identifier: "ai-model.variants"; model: page.model }
        ReplySection { model: page.model }
        BackupSection { model: page.model }
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "ai-settings-save-button"
            text: Tr.common.save
            enabled: page.model.state.dirty
            onClicked: page.model.save()
        }
    }
}
