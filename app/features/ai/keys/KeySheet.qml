import QtQuick
import Quelta.Ai

/// Form for an API key. Returns true after it was saved.
QueltaSheet {
    id: sheet
    required property KeyForm model
    readonly property keyFormState state: model.state
    readonly property string error: {
        switch (state.error) {
        case KeyForm.None: return ""
        case KeyForm.NotAKey: return Tr.openAiKey.formatNotKey(state.label, state.prefix)
        case KeyForm.OtherProvider: return Tr.openAiKey.formatOtherProvider(
            state.other, state.label
        )
        case KeyForm.Whitespace: return Tr.openAiKey.formatWhitespace
        case KeyForm.AdminKey: return Tr.openAiKey.formatAdmin(state.adminPrefix)
        case KeyForm.TooLong: return Tr.openAiKey.formatTooLong
        case KeyForm.Auth: return Tr.openAiKey.errAuth(state.vendor)
        case KeyForm.Permission: return Tr.openAiKey.errPermission(state.vendor)
        case KeyForm.Region: return Tr.openAiKey.errRegion(state.label)
        case KeyForm.Model: return Tr.openAiKey.errModel(state.model, state.vendor)
        case KeyForm.Quota: return Tr.openAiKey.errQuota(state.vendor)
        case KeyForm.Busy: return Tr.openAiKey.errBusy(state.vendor)
        case KeyForm.Network: return Tr.openAiKey.errNetwork(state.vendor)
        default: return Tr.openAiKey.errOther
        }
    }
    // not while typing, which would reveal the whole key in pieces
    readonly property string ending: {
        const typed = key.activeFocus || model.busy ? "" : key.text.trim()
        return typed.length >= 8 ? Tr.openAiKey.fieldEcho(typed.slice(-4)) : ""
    }

    component Hint: Paragraph { leading: 1.5; font: Theme.bodySmall; color: Theme.mutedForeground }

    tall: true
    title: Tr.openAiKey.title(state.label)
    description: {
        if (state.keychainSilent) return Tr.openAiKey.reasonSilent
        return state.stored ? Tr.openAiKey.current(state.stored) : Tr.openAiKey.reasonMissing
    }
    onRejected: Nav.pop(false)
    Connections {
        target: sheet.model
        enabled: !sheet.leaving
        function onSaved() {
            key.text = ""
            Nav.close(sheet.model, true)  // the sheet may not be on top any more
        }
    }
    AuthTextField {
        id: key
        focus: true
        fieldKey: "openai-key-input"
        label: Tr.openAiKey.fieldLabel
        hint: Tr.openAiKey.fieldHint(sheet.state.prefix)
        obscured: true
        sensitiveInput: true
        steady: true
        readOnly: sheet.model.busy
        refusal: sheet.error
        message: sheet.ending
        onSubmitted: sheet.model.submit(text)
    }
    Gap { height: 16 }
    Hint { text: Tr.openAiKey.helpPaid(sheet.state.vendor) }
    Gap { height: 8 }
    Hint { text: Tr.openAiKey.helpCheck(sheet.state.vendor) }
    Gap { height: 16 }
    QueltaButton {
        objectName: "assistant-key-guide-open"
        kind: QueltaButton.Outline
        text: Tr.openAiKey.guideShow
        icon.name: "external-link"
        enabled: !sheet.model.busy
        onClicked: Qt.openUrlExternally(Policies.site + "/guide/ai/#" + sheet.state.guide)
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "openai-key-submit"
            text: Tr.openAiKey.submit
            enabled: key.typed
            busy: sheet.model.busy
            onClicked: sheet.model.submit(key.text)
        }
        secondary: QueltaButton {
            objectName: "openai-key-cancel"
            kind: QueltaButton.Outline
            text: Tr.common.cancel
            onClicked: sheet.rejected()
        }
    }
}
