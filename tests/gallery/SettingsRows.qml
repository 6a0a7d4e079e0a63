import QtQuick
import Quelta.Gallery

GalleryPage {
    SettingsSection {
        width: 712
        title: Tr.settings.theme
        infoText: "What this section is about, in a few sentences."
        PickerRow {
            text: Tr.settings.theme
            icon.name: "settings"
            current: 1
            options: [
                { value: 0, label: Tr.settings.themeSystem },
                { value: 1, label: Tr.settings.themeLight }, {
                value: 2,
                label: Tr.settings.themeDark
            }]
        }
        SettingsRow {
            text: Tr.settings.language
            icon.name: "book-a"
            value: Tr.settings.korean
            tint: 0.08
        }
        SettingsRow {
            text: Tr.settings.readAloud
            icon.name: "volume-2"
            value: "Off"
            valueColor: Theme.warning
            ringed: true
        }
        SettingsRow { text: Tr.settings.about; icon.name: "info"; enabled: false }
        SettingsRow { text: Tr.settings.about; icon.name: "info"; value: "1.0.0"; leads: false }
        SettingsRow {
            text: "A name that is so long that it takes more than a single line beside its value, and is cut off after two"
            value: "and a value that is far too long as well, so it ends early"
        }
        SettingsRow {
            text: Tr.settings.dangerZone
            icon.name: "triangle-alert"
            destructive: true
            last: true
        }
    }
    SettingsSection {
        width: 712
        title: Tr.settings.account
        compact: true
        SettingsRow { text: Tr.settings.signOut; last: true }
    }
    AdvancedDisclosure {
        width: 712
        title: Tr.settings.about
        initiallyOpen: true
        SettingsRow { text: Tr.settings.dataSources; last: true }
    }
    AdvancedDisclosure { width: 712; title: Tr.settings.about }
    NavRow { width: 712; text: Tr.password.changeTitle; icon.name: "settings" }
    Sample {
        title: "Settings in a frame"
        gap: 8
        QueltaToggleRow {
            text: Tr.settings.quiz.notificationEnabled
            description: Tr.settings.quiz.notificationEnabledDesc
            value: true
            onSwitched: on => value = on
        }
        QueltaToggleRow {
            text: Tr.aiSetup.furigana
            description: Tr.aiSetup.furiganaHelp
            ringed: true
            onSwitched: on => value = on
        }
        QueltaToggleRow { text: Tr.aiSetup.autoSync; value: true; enabled: false }
        QueltaToggleRow { text: Tr.aiSetup.autoSync; enabled: false }
        QueltaSettingCard {
            text: Tr.gameOcr.wordOrder
            tint: 0.08
            Label {
                anchors.verticalCenter: parent.verticalCenter
                text: Tr.gameOcr.wordOrderDictionary
                color: Theme.mutedForeground
            }
            Icon {
                anchors.verticalCenter: parent.verticalCenter
                name: "chevron-right"
                color: Theme.mutedForeground
            }
        }
    }
}
