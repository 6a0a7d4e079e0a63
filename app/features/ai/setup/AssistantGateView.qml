import QtQuick
import Quelta.Ai

/// Shown instead of the conversation while a setup step is missing.
Item {
    id: view
    required property AiSetup model
    readonly property aiSetupState state: model.state

    QueltaLoading { anchors.fill: parent; visible: view.state.gate === AiSetup.KeyChecking }
    GateCard {
        visible: view.state.gate === AiSetup.Intro
        iconName: "sparkles"
        title: Tr.aiChat.introTitle
        message: Tr.aiChat.introBody
        label: Tr.aiChat.introButton
        actionKey: "assistant-intro-settings-button"
        onAccepted: Nav.push("/settings/ai-model")
    }
    GateCard {
        visible: view.state.gate === AiSetup.ConsentMissing
        iconName: "shield-check"
        title: Tr.aiGate.consentTitle(view.state.label)
        message: Tr.aiGate.consentBody(view.state.vendor)
        label: Tr.aiGate.consentButton
        actionKey: "assistant-gate-consent-button"
        onAccepted: view.model.begin()
    }
    GateCard {
        visible: view.state.gate === AiSetup.KeyMissing
        iconName: "key-round"
        title: view.state.keychainSilent
            ? Tr.aiGate.keychainSilentTitle
            : Tr.aiGate.keyMissingTitle(view.state.label)
        message: view.state.keychainSilent
            ? Tr.aiGate.keychainSilentBody(view.state.label)
            : Tr.aiGate.keyMissingBody(view.state.label)
        label: Tr.aiGate.keyMissingButton
        actionKey: "assistant-gate-key-button"
        onAccepted: view.model.begin()
    }
}
