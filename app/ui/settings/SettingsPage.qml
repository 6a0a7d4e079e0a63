import QtQuick
import Quelta.Settings

FocusScope {
    id: page
    required property SettingsHub model

    Rectangle { anchors.fill: parent; color: Theme.surface }
    Column {
        x: Math.round((page.width - width) / 2)
        y: 20
        width: Math.min(page.width, 760) - 40
        spacing: 24

        Label { text: Tr.settings.title; font: Theme.headlineLarge }

        Choice {
            title: Tr.settings.language
            options: [{ value: "ko", label: Tr.settings.korean }, { value: "en", label: Tr.settings.english }]
            keyPrefix: "settings-language"
            current: page.model.state.language
            onChosen: value => page.model.chooseLanguage(value)
        }
        Choice {
            title: Tr.settings.theme
            options: [{ value: 0, label: Tr.settings.themeSystem }, { value: 1, label: Tr.settings.themeLight }, { value: 2, label: Tr.settings.themeDark }]
            keyPrefix: "settings-theme"
            current: page.model.state.themeMode
            onChosen: value => page.model.chooseTheme(value)
        }
        Column {
            width: parent.width
            spacing: 8
            Label { text: Tr.settings.account; font: Theme.titleSmall }
            Label { objectName: "settings-nickname"; visible: text; width: parent.width; wrapMode: Text.Wrap; text: page.model.state.nickname }
            Label { text: page.model.state.email; color: Theme.mutedForeground }
            QueltaButton {
                objectName: "settings-sign-out"
                kind: QueltaButton.Outline
                text: Tr.settings.signOut
                busy: page.model.state.signingOut
                onClicked: page.model.signOut()
            }
        }
    }
}
