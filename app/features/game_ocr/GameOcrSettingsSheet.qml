import QtQuick
import Quelta.GameOcr

/// Settings of screen reading.
QueltaSheet {
    id: sheet
    required property GameOcrScreen model
    readonly property GameOcrController scan: model.scan
    readonly property bool locked: model.state.isLocked

    objectName: "game-ocr-settings-sheet"
    title: Tr.gameOcr.captureSettings
    tall: true
    spacing: 8
    onRejected: Nav.pop()

    QueltaSettingCard {
        objectName: "game-ocr-region-select"
        visible: !sheet.model.profiles.state.activeId
        text: Tr.gameOcr.region
        description: sheet.scan.state.hasRegion ? Tr.gameOcr.regionReady : ""
        Accessible.description: [description, Tr.gameOcr.areaKeys].join(" ")
        enabled: !sheet.locked && !sheet.model.state.isLive
        onClicked: { Nav.pop(); sheet.scan.selectRegion() }
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "chevron-right"
            size: 16
            color: Theme.mutedForeground
        }
    }
    QueltaToggleRow {
        objectName: "game-ocr-overlay-show"
        text: Tr.gameOcr.overlay
        value: sheet.scan.state.overlayVisible
        enabled: !sheet.scan.busy
        onSwitched: shown => sheet.scan.showOverlay(shown)
    }
    QueltaToggleRow {
        objectName: "game-ocr-region-results-visible"
        text: Tr.gameOcr.profileCurrent
        value: sheet.model.state.showsRegions
        onSwitched: shown => sheet.model.showRegions(shown)
    }
    SectionOverline { height: 28; verticalAlignment: Text.AlignBottom; text: Tr.gameOcr.aiSettings }
    QueltaToggleRow {
        objectName: "game-ocr-auto-translation"
        text: Tr.gameOcr.autoTranslation
        description: sheet.model.state.canTranslate
            ? Tr.gameOcr.autoTranslationDescription(
                sheet.model.state.translator, sheet.model.state.vendor
            )
            : Tr.gameOcr.aiSetupRequired
        value: sheet.model.state.translates
        enabled: value || sheet.model.state.canTranslate
        onSwitched: on => sheet.model.setTranslating(on)
    }
    QueltaToggleRow {
        objectName: "game-ocr-auto-ai"
        text: Tr.gameOcr.autoAi
        description: sheet.model.state.canRead
            ? Tr.gameOcr.autoAiDescription(sheet.model.state.reader, sheet.model.state.vendor)
            : Tr.gameOcr.aiSetupRequired
        value: sheet.model.state.reads
        enabled: !sheet.locked && (value || sheet.model.state.canRead)
        onSwitched: on => sheet.model.setReadByAssistant(on)
    }
    SectionOverline {
        height: 28
        verticalAlignment: Text.AlignBottom
        text: Tr.gameOcr.sortSettings
    }
    QueltaToggleRow {
        objectName: "game-ocr-unregistered-first"
        text: Tr.gameOcr.unregisteredFirst
        description: Tr.gameOcr.unregisteredFirstDescription
        value: sheet.model.state.unregisteredFirst
        onSwitched: first => sheet.model.setUnregisteredFirst(first)
    }
    QueltaSettingCard {
        objectName: "game-ocr-word-order-open"
        text: Tr.gameOcr.wordOrder
        Accessible.name: text + ", " + order.label
        onClicked: order.choose()
        OptionPicker {
            id: order
            title: Tr.gameOcr.wordOrder
            options: [
                {
                    value: "dictionary", label: Tr.gameOcr.wordOrderDictionary,
                    key: "game-ocr-word-order-dictionary"
                },
                {
                    value: "source", label: Tr.gameOcr.wordOrderSource,
                    key: "game-ocr-word-order-source"
                }
            ]
            current: sheet.model.wordOrder.value
            onPicked: order => sheet.model.wordOrder.value = order
        }
        Label {
            anchors.verticalCenter: parent.verticalCenter
            text: order.label
            color: Theme.mutedForeground
        }
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "chevron-right"
            size: 16
            color: Theme.mutedForeground
        }
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "game-ocr-settings-done"
            text: Tr.common.done
            onClicked: Nav.pop()
        }
    }
}
