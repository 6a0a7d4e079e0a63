import QtQuick
import Quelta.GameOcr

/// Button for an empty result: retry, or select a region first.
QueltaButton {
    id: step
    required property GameOcrScreen model
    required property Item area        // for the words, which may replace this
    required property Item start       // starts the recognition, once there is a region
    readonly property bool failed: model.vocabulary.phase === GamePhase.Error

    visible: failed || !model.profiles.state.activeId && !model.scan.state.hasRegion
    objectName: failed ? "game-ocr-lookup-retry" : "game-ocr-region-choose"
    kind: QueltaButton.Outline
    enabled: !model.scan.busy
    text: failed ? Tr.gameOcr.retryWords : Tr.gameOcr.region
    Accessible.description: failed ? "" : Tr.gameOcr.areaKeys
    icon.name: failed ? "refresh-cw" : "crop"
    // the keyboard goes on with the words, or with the recognition
    onVisibleChanged: {
        const now = Window.activeFocusItem, hadFocus = now === step || !now?.activeFocusOnTab
        if (!visible && area.visible && focus && hadFocus)
            (model.vocabulary.state.total ? area.nextItemInFocusChain() : start)
                .forceActiveFocus(focusReason)
    }
    onClicked: failed ? model.vocabulary.act("retry") : model.scan.selectRegion()
}
