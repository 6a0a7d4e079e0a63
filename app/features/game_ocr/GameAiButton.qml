import QtQuick
import Quelta.GameOcr

/// Sends the current picture to the language model. While unavailable it stays focusable and
/// explains why.
Item {
    id: place
    required property GameOcrScreen model
    readonly property GameProfileController profiles: model.profiles
    property captureProfile none
    readonly property captureProfile profile: Array.from(profiles.state.profiles).find(isActive)
        ?? none
    readonly property bool hasProfile: profile.id
    readonly property bool now: model.state.reads          // already reads automatically
    readonly property string blockedReason: GameMessages.of(model.state.askBlock)
    function isActive(profile: captureProfile): bool {
        return profile.id === profiles.state.activeId
    }
    function optionOf(region: captureRegion): var {
        return {
            value: region.id, label: region.label, key: "game-profile-ai-region-" + region.id
        }
    }
    function read() {
        if (now) model.readNow()
        else if (!hasProfile) model.readWithAssistant()
        else if (profile.regions.length > 1) region.choose()
        else profiles.readWithAssistant(profile.regions[0].id)
    }

    objectName: "game-ocr-ai-disabled-focus"
    implicitHeight: button.implicitHeight
    activeFocusOnTab: !button.enabled
    Accessible.role: Accessible.Button
    Accessible.name: button.text
    Accessible.description: blockedReason
    Accessible.ignored: button.enabled
    onActiveFocusChanged: activeFocus ? Tips.enter(button, button.tip) : Tips.leave(button)
    FocusRing { visible: place.activeFocus }
    QueltaButton {
        id: button
        objectName: place.now ? "game-ocr-read-immediately" : "game-ocr-ai-read"
        anchors.fill: parent
        kind: QueltaButton.Outline
        enabled: !place.blockedReason
        onEnabledChanged: if (enabled && place.activeFocus) forceActiveFocus(Qt.TabFocusReason)
        busy: place.model.state.askBlock === GameNote.AiReading
        text: place.now ? Tr.gameOcr.readImmediately : Tr.gameOcr.aiRead
        tip: place.now ? "" : place.blockedReason || Tr.gameOcr.aiHint(place.model.state.provider)
        icon { name: "sparkles"; color: Theme.accent }
        Accessible.ignored: !enabled       // the surrounding item has the accessible text
        onClicked: place.read()
    }
    OptionPicker {
        id: region
        title: Tr.gameOcr.aiRegionTitle
        options: Array.from(place.profile.regions, place.optionOf)
        onPicked: id => place.profiles.readWithAssistant(id)
    }
}
