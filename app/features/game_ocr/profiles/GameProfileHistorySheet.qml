pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// History of a profile, newest first.
QueltaSheet {
    id: sheet
    required property GameProfileLines model
    readonly property captureProfile profile: model.state.profile
    // expanded lines; several, since collapsing one would move the others
    property var opened: []

    title: Tr.gameOcr.profileHistory
    description: profile.name
    most: height * 0.78
    onRejected: Nav.pop()
    function timeOf(at: dateTime): string {
        const locale = Qt.locale(Tr.korean ? "ko" : "en")
        return at.local.toLocaleDateString(locale, Locale.ShortFormat)
            + " "
            + at.local.toLocaleTimeString(locale, Locale.ShortFormat)
    }
    function runOption(run: gameProfileRun): var {
        return { value: run.runId, label: Tr.gameOcr.profileHistoryRun(timeOf(run.at)) }
    }
    function regionOption(region: captureRegion): var {
        return { value: region.id, label: region.label }
    }

    component Filter: FilterField {
        id: filter
        property alias options: picker.options
        property alias current: picker.current
        signal picked(string value)
        text: picker.label
        onClicked: picker.choose()
        OptionPicker {
            id: picker
            title: picker.options[0]?.label ?? ""
            onPicked: value => filter.picked(value)
        }
    }
    action: GameTool {
        objectName: "game-profile-history-clear"
        enabled: sheet.model.state.clearable
        text: Tr.gameOcr.profileClearHistory
        icon.name: "trash-2"
        onClicked: sheet.model.clear()
    }
    Row {
        spacing: 8
        Filter {
            objectName: "game-profile-history-run-filter"
            options: [
                {
                    value: "", label: Tr.gameOcr.profileHistoryAll,
                    key: "game-profile-history-filter-all"
                },
                ...Array.from(sheet.model.state.runs, sheet.runOption)
            ]
            current: sheet.model.state.runId
            onPicked: id => sheet.model.showRun(id)
        }
        Filter {
            objectName: "game-profile-history-region-filter"
            options: [
                {
                    value: "", label: Tr.gameOcr.profileHistoryAllRegions,
                    key: "game-profile-history-filter-all"
                },
                ...Array.from(sheet.profile.regions, sheet.regionOption)
            ]
            current: sheet.model.state.regionId
            onPicked: id => sheet.model.showRegion(id)
        }
    }
    Gap { height: 8 }
    Paragraph {
        id: note
        visible: sheet.model.state.note
        text: GameMessages.of(sheet.model.state.note)
        color: Theme.error
        font: Theme.bodySmall
        bottomPadding: 8
        Announcement { text: note.text }
    }
    AsyncList {
        objectName: "game-profile-history-lines"
        x: -20; width: parent.width + 40; height: Math.max(160, sheet.most - 260)
        of: sheet.model
        HoverHandler { onHoveredChanged: sheet.model.hold(hovered) }
        rowHeight: 60
        list.spacing: 0
        list.topMargin: 4      // space for the focus ring
        emptyState: Paragraph {
            visible: !sheet.model.state.note
            anchors.centerIn: parent
            width: parent.width - 40
            horizontalAlignment: Text.AlignHCenter
            text: Tr.gameOcr.profileNoHistory
            color: Theme.mutedForeground
        }
        delegate: GameProfileLine {
            required property capturedLine row
            width: ListView.view.contentWidth
            model: sheet.model
            line: row
            time: sheet.timeOf(row.at)
            open: sheet.opened.includes(row.id)
            onToggled: sheet.opened = open
                ? sheet.opened.filter(id => id !== row.id)
                : [...sheet.opened, row.id]
        }
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "game-profile-history-close"
            kind: QueltaButton.Outline
            text: Tr.common.close
            onClicked: Nav.pop()
        }
    }
}
