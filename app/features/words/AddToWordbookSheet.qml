pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words

QueltaSheet {
    id: sheet
    required property AddToWordbook model

    title: Tr.wordForm.selectWordbook
    onRejected: Nav.pop()
    AsyncView {
        of: sheet.model
        width: parent.width
        height: Math.max(wordbooks.height, stage === AsyncArea.Content ? 0 : 200)
        skeleton: SkeletonList { topPadding: 0; sidePadding: 0; rows: 3; rowHeight: 47 }
        Column {
            id: wordbooks
            objectName: "add-to-wordbook-list"
            width: parent.width
            spacing: 8
            Repeater {
                model: sheet.model.state.ownedWordbooks
                PickerSheetRow {
                    required property wordbookResponse modelData
                    objectName: "add-to-wordbook-item-" + modelData.id
                    text: modelData.name
                    multiSelect: true
                    selected: Array.from(sheet.model.state.memberOf).includes(modelData.id)
                    busy: Array.from(sheet.model.state.pendingIds).includes(modelData.id)
                    enabled: !busy
                    onClicked: sheet.model.toggle(modelData.id)
                }
            }
            Paragraph {
                visible: !sheet.model.state.ownedWordbooks.length
                text: Tr.wordbooks.emptyOwned
                font: Theme.bodyLarge
            }
            Paragraph {
                visible: !sheet.model.state.ownedWordbooks.length
                text: Tr.wordbooks.emptyOwnedHint
                color: Theme.mutedForeground
            }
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
