pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// Editor of a profile: choice of the window, and drawing of its regions.
QueltaSheet {
    id: sheet
    required property GameProfileEditor model
    readonly property captureProfile profile: model.state.profile
    readonly property list<gameProfileTarget> targets: model.state.targets
    readonly property bool free: !saving
    readonly property bool sees: !!model.picture && !model.state.looking
    readonly property bool isNew: !profile.revision
    property bool typed: false

    title: isNew ? Tr.gameOcr.profileCreate : Tr.gameOcr.profileEdit
    tall: true
    draggable: false                   // dragging draws regions
    unsaved: typed || model.state.edited
    saving: model.state.saving
    onRejected: if (free) Nav.pop()

    readonly property var modes: [
        {
            value: GameRegionAiMode.LocalOnly, label: Tr.gameOcr.profileAiLocal,
            key: "game-profile-ai-mode-localOnly"
        },
        {
            value: GameRegionAiMode.AssistNew, label: Tr.gameOcr.profileAiAssist,
            key: "game-profile-ai-mode-assistNew"
        },
        {
            value: GameRegionAiMode.AiFirst, label: Tr.gameOcr.profileAiFirst,
            key: "game-profile-ai-mode-aiFirst"
        }
    ]
    function optionOf(target: gameProfileTarget, place: int): var {
        const kind = target.isDisplay
            ? Tr.gameOcr.profileDisplay
            : Tr.gameOcr.profileWindow
        return {
            value: target.id, label: Tr.gameOcr.profileTargetLabel(kind, target.label),
            key: "game-profile-target-select-" + place
        }
    }
    /// The focus goes along, so that the next press moves the same region on.
    function move(place: int, by: int): void {
        model.move(place, by)
        enter(regions.itemAt(place + by), by)
    }
    function enter(region, by: int): void {
        const same = by < 0 ? region.raise : region.lower,
            back = by < 0 ? region.lower : region.raise
        if (same.enabled) same.forceActiveFocus()
        else back.forceActiveFocus()
    }
    readonly property real line: name.implicitHeight
    component Line: Item {             // a row with its label in the margin
        property alias name: name.text
        default property alias content: value.data
        width: parent ? parent.width : 0; height: sheet.line
        Label {
            id: name
            width: Theme.forText(128)
            elide: Text.ElideRight
            anchors.verticalCenter: parent.verticalCenter
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Item { id: value; x: Theme.forText(140); width: parent.width - x; height: sheet.line }
    }

    action: GameTool {
        objectName: "game-profile-settings-delete"
        visible: !sheet.isNew
        enabled: sheet.free
        text: Tr.gameOcr.profileDelete
        icon { name: "trash-2"; color: Theme.error }
        onClicked: sheet.model.remove()
    }
    Gap { height: 4 }
    Line {
        name: Tr.gameOcr.profileName
        QueltaField {
            id: name
            objectName: "game-profile-name-input"
            width: parent.width
            maximumLength: 80
            Component.onCompleted: text = sheet.profile.name
            Accessible.name: Tr.gameOcr.profileName
            focus: true
            enabled: sheet.free
            onTextEdited: sheet.typed = true
        }
    }
    Gap { height: 8 }
    Line {
        name: Tr.gameOcr.profileTarget
        PickerField {
            objectName: "game-profile-target-open"
            width: parent.width - 52
            enabled: sheet.free && options.length && !sheet.model.state.looking
            icon.name: sheet.profile.target.isDisplay ? "monitor" : "app-window"
            text: Tr.gameOcr.profileChooseTarget
            hint: text
            options: Array.from(sheet.targets, sheet.optionOf)
            current: sheet.profile.target.id
            onPicked: id => sheet.model.choose(id)
        }
        QueltaButton {
            objectName: "game-profile-target-refresh"
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            enabled: sheet.free && !sheet.model.state.looking
            size: 44
            kind: QueltaButton.FramedIcon
            text: Tr.gameOcr.profileTargetRefresh
            icon.name: "refresh-cw"
            onClicked: sheet.model.findTargets()
        }
    }
    Gap { height: 12 }
    Paragraph {
        id: note
        visible: sheet.model.state.note
        text: GameMessages.of(sheet.model.state.note)
        color: Theme.error
        font: Theme.bodySmall
        bottomPadding: 8
        Announcement { text: note.text }
    }
    Paragraph {
        objectName: "game-profile-display-note"
        visible: sheet.profile.target.isDisplay
        text: Tr.gameOcr.profileDisplayNote
        color: Theme.mutedForeground
        font: Theme.bodySmall
        bottomPadding: 8
    }
    Paragraph {
        visible: !sheet.model.state.looking && !sheet.targets.length && !sheet.model.state.note
        text: Tr.gameOcr.profileTargetsEmpty
        color: Theme.mutedForeground
        font: Theme.bodySmall
    }
    Paragraph {
        visible: !sheet.model.state.seesAll && !sheet.model.picture
        text: Tr.gameOcr.waylandHint
        color: Theme.mutedForeground
        font: Theme.bodySmall
    }
    QueltaLoading {
        visible: busyDelay.elapsed
        width: parent.width
        BusyDelay { id: busyDelay; busy: sheet.model.state.looking && !sheet.model.picture }
    }
    Column {
        visible: !!sheet.model.picture
        width: parent.width
        spacing: 8
        Paragraph {
            text: canvas.activeFocus ? Tr.gameOcr.areaKeys : Tr.gameOcr.profileDrag
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        GameRegionCanvas {
            id: canvas
            objectName: "game-profile-region-draw"
            anchors.horizontalCenter: parent.horizontalCenter
            room: Qt.size(parent.width, sheet.height * 0.38)
            model: sheet.model
            enabled: sheet.free && sheet.sees
        }
        Column {        // reserved height for the first regions, so that the picture doesn't move
            width: parent.width; height: Math.max(96, implicitHeight)
            spacing: 8
            Paragraph {
                visible: !sheet.profile.regions.length
                text: Tr.gameOcr.profileNoRegions
                color: Theme.mutedForeground
                font: Theme.bodySmall
            }
            Repeater {
                id: regions
                model: sheet.profile.regions
                Item {
                    id: region
                    property alias raise: up
                    property alias lower: down
                    required property captureRegion modelData
                    required property int index
                    width: parent.width; height: sheet.line
                    enabled: sheet.free
                    QueltaField {
                        id: label
                        objectName: "game-profile-region-name-" + region.index
                        width: 160
                        text: region.modelData.label
                        placeholderText: Tr.gameOcr.profileRegionName
                        onTextEdited: { sheet.typed = true; sheet.model.rename(region.index, text) }
                    }
                    PickerField {
                        objectName: "game-profile-region-ai-" + region.index
                        x: label.width + 8; width: tools.x - x - 4
                        text: Tr.gameOcr.profileAiHelp
                        options: sheet.modes
                        current: region.modelData.mode
                        onPicked: mode => sheet.model.readBy(region.modelData.id, mode)
                    }
                    Row {
                        id: tools
                        anchors {
                            right: parent.right
                            rightMargin: -9
                            verticalCenter: parent.verticalCenter
                        }
                        GameTool {
                            objectName: "game-profile-region-redraw-" + region.index
                            text: Tr.gameOcr.profileDrawAgain
                            icon {
                                name: "crop"
                                color: sheet.model.state.redrawn === region.modelData.id
                                    ? Theme.accent
                                    : ink
                            }
                            onClicked: {
                                sheet.model.redraw(region.modelData.id)
                                canvas.forceActiveFocus()  // scrolls to it
                            }
                        }
                        GameTool {
                            id: up
                            objectName: "game-profile-region-up-" + region.index
                            enabled: region.index > 0
                            text: Tr.gameOcr.profileMoveUp
                            icon.name: "arrow-up"
                            onClicked: sheet.move(region.index, -1)
                        }
                        GameTool {
                            id: down
                            objectName: "game-profile-region-down-" + region.index
                            enabled: region.index < sheet.profile.regions.length - 1
                            text: Tr.gameOcr.profileMoveDown
                            icon.name: "arrow-down"
                            onClicked: sheet.move(region.index, 1)
                        }
                        GameTool {
                            objectName: "game-profile-region-remove-" + region.index
                            text: Tr.gameOcr.profileRemoveRegion
                            icon.name: "trash-2"
                            onClicked: sheet.model.removeRegion(region.index)
                        }
                    }
                }
            }
        }
    }
    footer: CtaBar {
        secondary: QueltaButton {
            kind: QueltaButton.Outline
            enabled: sheet.free
            text: Tr.common.cancel
            onClicked: Nav.pop()
        }
        primary: QueltaButton {
            objectName: "game-profile-settings-save"
            enabled: sheet.free && sheet.sees && sheet.profile.regions.length
            busy: sheet.saving
            text: Tr.gameOcr.profileSave
            onClicked: sheet.model.save(name.text)
        }
    }
}
