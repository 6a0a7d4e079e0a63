import QtQuick
import QtQuick.Dialogs
import Quelta.Settings.Assistant

/// Asks where the earlier backup shall lie.
Item {
    id: place
    required property ConversationBackup backup
    FileDialog {
        title: Tr.aiSetup.legacyRecoveryExport
        fileMode: FileDialog.SaveFile
        defaultSuffix: "json"
        nameFilters: ["JSON (*.json)"]
        Component.onCompleted: {
            currentFile = currentFolder + "/quelta-legacy-ai-backup.json"
            open()
        }
        onAccepted: place.backup.save(selectedFile)
    }
}
