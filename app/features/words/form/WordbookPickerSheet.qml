pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words.Form

/// Multiple choice of wordbooks. Returns the selection however it is closed.
QueltaSheet {
    id: sheet
    required property WordbookOffer offer
    property var chosen: []
    property string allLabel

    tall: true
    title: Tr.wordForm.selectWordbook
    spacing: 8
    bottomPadding: 0
    onRejected: Nav.pop(chosen)

    AsyncView {
        visible: sheet.offer.status !== ViewModel.Ready
        width: parent.width
        height: 200
        of: sheet.offer
    }
    SheetSearch {
        id: search
        count: sheet.offer.state.wordbooks.length
        noResults: Tr.wordbooks.noResults
    }
    PickerSheetRow {
        objectName: "wordbook-picker-all"
        visible: text && !search.text
        multiSelect: true
        text: sheet.allLabel
        selected: !sheet.chosen.length
        onClicked: sheet.chosen = []
    }
    SheetList {
        visible: sheet.offer.state.wordbooks.length
        focus: true
        sheet: sheet
        search: search
        model: FoundWordbooks.among(sheet.offer.state.wordbooks, search.text)
        delegate: PickerSheetRow {
            required property wordbookResponse modelData
            width: ListView.view.contentWidth
            objectName: "wordbook-picker-item-" + modelData.id
            multiSelect: true
            text: modelData.name
            note: Array.from(sheet.offer.state.subscribed).includes(modelData.id)
                ? Tr.wordbooks.subscribed
                : ""
            selected: sheet.chosen.includes(modelData.id)
            onClicked: sheet.chosen = selected
                ? sheet.chosen.filter(id => id !== modelData.id)
                : [...sheet.chosen, modelData.id]
        }
    }
    Column {
        visible: sheet.offer.status === ViewModel.Ready && !sheet.offer.state.wordbooks.length
        width: parent.width
        spacing: 4
        bottomPadding: 16
        Paragraph { text: Tr.wordbooks.emptyOwned; font: Theme.bodyLarge }
        Paragraph { text: Tr.wordbooks.emptyOwnedHint; color: Theme.mutedForeground }
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "wordbook-picker-done"
            text: Tr.common.confirm
            onClicked: Nav.pop(sheet.chosen)
        }
    }
}
