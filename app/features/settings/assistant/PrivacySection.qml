import QtQuick
import Quelta.Settings.Assistant

/// Switches for the assistant and its usage statistics.
SettingsSection {
    id: section
    required property AssistantSettings model
    readonly property assistantSettingsState state: model.state

    title: Tr.settings.aiPrivacySection
    QueltaToggleRow {
        objectName: "ai-chat-use-toggle"
        text: Tr.aiChat.useToggleLabel
        description: Tr.aiSetup.useDescriptionOpenAi
        value: section.state.useAi
        enabled: !section.model.busy
        onSwitched: on => section.model.use(on)
    }
    Gap { height: 8 }
    QueltaToggleRow {
        objectName: "ai-chat-telemetry-toggle"
        text: Tr.settings.aiTelemetryConsentToggleLabel
        description: Tr.settings.aiTelemetryConsentToggleDesc
        setting: section.model.telemetryConsent
        enabled: section.state.useAi && !section.model.busy
    }
    SettingsRow {
        objectName: "ai-model-usage-stats-row"
        text: Tr.settings.aiUsageStats
        value: enabled ? "" : Tr.settings.aiUsageStatsLocked
        enabled: section.model.telemetryConsent.value
        last: true
        onClicked: Nav.push("/settings/ai-stats")
    }
}
