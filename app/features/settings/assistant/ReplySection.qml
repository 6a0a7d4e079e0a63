import QtQuick
import Quelta.Settings.Assistant

/// Settings for replies, which must be saved.
SettingsSection {
    id: section
    required property AssistantSettings model
    readonly property replySettings wishes: model.state.wishes
    readonly property bool ready: model.state.useAi && !model.busy

    title: Tr.aiSetup.preferences
    infoText: Tr.aiSetup.languageHelp
    PickerRow {
        objectName: "ai-language-row"
        text: Tr.aiSetup.language
        description: Tr.aiSetup.languageHelp
        enabled: section.ready
        current: section.wishes.language
        options: [
            { value: "", label: Tr.aiSetup.followApp, key: "ai-language-app" },
            { value: "ko", label: "한국어", key: "ai-language-ko" },
            { value: "en", label: "English", key: "ai-language-en" },
            { value: "ja", label: "日本語", key: "ai-language-ja" }
        ]
        onPicked: language => section.model.setLanguage(language)
    }
    PickerRow {
        objectName: "ai-style-row"
        text: Tr.aiSetup.style
        enabled: section.ready
        current: section.wishes.style
        options: [{ value: "concise", label: Tr.aiSetup.concise, key: "ai-style-concise" }, {
            value: "detailed",
            label: Tr.aiSetup.detailed,
            key: "ai-style-detailed"
        }]
        last: true
        onPicked: style => section.model.setStyle(style)
    }
    Gap { height: 8 }
    QueltaToggleRow {
        objectName: "ai-furigana-toggle"
        text: Tr.aiSetup.furigana
        description: Tr.aiSetup.furiganaHelp
        enabled: section.ready
        value: section.wishes.furigana
        onSwitched: on => section.model.setFurigana(on)
    }
}
