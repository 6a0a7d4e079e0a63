pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words

QueltaSheet {
    id: sheet
    required property AddToWordbook model

    tall: true
    title: Tr.wordForm.selectWordbook
    spacing: 8
    bottomPadding: 0
    onRejected: Nav.pop()
    SheetSearch {
        id: search
        count: sheet.model.state.ownedWordbooks.length
        noResults: Tr.wordbooks.noResults
    }
    AsyncView {
        id: area
        of: sheet.model
        width: parent.width
        height: stage !== AsyncArea.Content ? 200 : none.visible ? none.height : wordbooks.height
        skeleton: SkeletonList { topPadding: 0; sidePadding: 0; rows: 3; rowHeight: 47 }
        SheetList {
            id: wordbooks
            objectName: "add-to-wordbook-list"
            focus: true
            sheet: sheet
            room: sheet.contentRoom - area.y
            search: search
            model: FoundWordbooks.among(sheet.model.state.ownedWordbooks, search.text)
            delegate: PickerSheetRow {
                required property wordbookResponse modelData
                objectName: "add-to-wordbook-item-" + modelData.id
                width: ListView.view.contentWidth
                text: modelData.name
                multiSelect: true
                selected: Array.from(sheet.model.state.memberOf).includes(modelData.id)
                busy: Array.from(sheet.model.state.pendingIds).includes(modelData.id)
                onClicked: sheet.model.toggle(modelData.id)
            }
        }
        Column {
            id: none
            visible: !sheet.model.state.ownedWordbooks.length
            width: parent.width
            spacing: 4
            bottomPadding: 16
            Paragraph { text: Tr.wordbooks.emptyOwned; font: Theme.bodyLarge }
            Paragraph { text: Tr.wordbooks.emptyOwnedHint; color: Theme.mutedForeground }
        }
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "add-to-wordbook-close"
            text: Tr.common.confirm
            onClicked: Nav.pop()
        }
    }
}
