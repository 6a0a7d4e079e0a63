pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings.Assistant

/// Provider, model and API key.
SettingsSection {
    id: section
    required property AssistantSettings model
    readonly property assistantSettingsState state: model.state
    readonly property bool ready: state.useAi && !model.busy

    /// Doesn't open while the assistant is busy.
    component Choice: PickerRow {
        enabled: section.ready
        guarded: true
        onClicked: if (!section.model.assistantIsBusy()) open()
    }

    title: Tr.settings.aiModelSection
    infoText: Tr.aiSetup.byokInfo
    Choice {
        objectName: "ai-provider-row"
        text: Tr.aiSetup.providerRow
        description: Tr.aiSetup.providerHelp
        current: section.state.provider
        options: [
            { value: AiSetup.OpenAi, label: Tr.aiSetup.engineOpenAi, key: "ai-provider-openai" },
            { value: AiSetup.Claude, label: Tr.aiSetup.engineClaude, key: "ai-provider-claude" }
        ]
        value: section.state.providerLabel
        onPicked: provider => section.model.chooseProvider(provider)
    }
    SettingsRow {
        objectName: "ai-openai-key-row"
        text: Tr.openAiKey.fieldLabel
        enabled: section.ready
        value: section.state.key ? Tr.openAiKey.fieldEcho(section.state.key)
            : section.state.keyKnown ? Tr.aiSetup.openAiKeyNone
            : ""
        last: !section.state.key
        onClicked: section.model.replaceKey()
    }
    SettingsRow {
        objectName: "ai-openai-key-delete"
        visible: section.state.key
        text: Tr.aiSetup.openAiKeyDelete
        enabled: !section.model.busy
        destructive: true
        last: true
        onClicked: section.model.deleteKey()
    }
    AdvancedDisclosure {
        controlKey: "ai-settings-advanced-toggle"
        title: Tr.aiSetup.advancedSettings
        bottomPadding: 0
        Choice {
            objectName: "ai-chat-model-row"
            text: Tr.aiSetup.chatModelRow
            description: Tr.aiSetup.chatModelHelp
            current: section.state.model
            options: section.state.models
            last: true
            onPicked: name => section.model.chooseModel(name)
        }
        Paragraph {
            objectName: "ai-chat-model-needs-consent"
            visible: !section.state.modelConsented
            leading: 1.4
            text: Tr.aiSetup.chatModelNeedsConsent
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
    }
}
