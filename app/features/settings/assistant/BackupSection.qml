import QtQuick
import Quelta.Settings.Assistant

/// Synchronization and backup of the conversations.
SettingsSection {
    id: section
    required property AssistantSettings model
    readonly property ConversationBackup backup: model.backup
    readonly property conversationBackupState state: backup.state
    readonly property bool known: backup.status === ConversationBackup.Ready
    readonly property bool idle: !model.busy && !backup.busy && !state.transferring
    readonly property bool ready: model.state.useAi && idle

    title: Tr.aiSetup.backup
    infoText: Tr.aiSetup.backupDescription

    component Note: Paragraph {
        topPadding: 8
        bottomPadding: 8
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }

    QueltaToggleRow {
        objectName: "ai-chat-auto-sync-toggle"
        text: Tr.aiSetup.autoSync
        description: Tr.aiSetup.autoSyncDescription
        value: section.state.autoSync
        enabled: section.ready
        onSwitched: on => section.backup.setAutoSync(on)
    }
    Note {
        objectName: "ai-chat-sync-status"
        visible: section.state.autoSync
            || section.state.sync === ChatSync.ConsentRequired
        text: section.backup.syncText
    }
    SettingsRow {
        objectName: "ai-chat-sync-now"
        visible: section.state.autoSync
        text: Tr.aiSetup.syncNow
        enabled: section.ready
        onClicked: section.backup.syncNow()
    }

    AsyncArea {
        id: area
        of: section.backup
        hasPlaceholder: true
        width: parent.width
        height: Theme.forText(36)
        visible: section.backup.status !== ConversationBackup.Failed
        Note {
            objectName: "ai-backup-info"
            visible: area.stage === AsyncArea.Content
            width: parent.width
            text: section.backup.description
        }
        Skeleton {
            visible: area.stage === AsyncArea.Placeholder
            y: 12
            width: parent.width
            SkeletonBone { width: 220; height: 12 }
        }
    }
    SettingsRow {
        objectName: "ai-backup-retry"
        visible: !area.visible
        text: Tr.common.tryAgain
        enabled: section.idle
        onClicked: section.backup.refresh()
    }

    Note {
        objectName: "ai-backup-progress"
        visible: section.state.transferring
        text: section.state.total > 0
            ? Tr.aiSetup.transferProgress(section.state.done, section.state.total)
            : Tr.aiSetup.syncing
    }
    Note { visible: section.state.needsRecovery; text: Tr.aiSetup.legacyRecoveryBody }
    SettingsRow {
        objectName: "ai-backup-recover-legacy"
        visible: section.state.needsRecovery
        text: Tr.aiSetup.legacyRecoveryExport
        enabled: section.idle
        onClicked: section.backup.saveOriginal()
    }
    SettingsRow {
        objectName: "ai-backup-now"
        text: Tr.aiSetup.backupNow
        enabled: section.ready && !section.state.autoSync
        onClicked: section.backup.backUp()
    }
    SettingsRow {
        objectName: "ai-backup-restore"
        focus: section.model.leadsToBackup     // which scrolls to it
        text: Tr.aiSetup.restore
        enabled: section.idle
            && !section.state.autoSync
            && section.known
            && section.state.there.sessionCount > 0
        onClicked: section.backup.restore()
    }
    SettingsRow {
        objectName: "ai-backup-delete"
        text: Tr.aiSetup.deleteBackup
        destructive: true
        last: true
        enabled: section.idle && section.known && section.state.there.exists
        onClicked: section.backup.deleteBackup()
    }
}
