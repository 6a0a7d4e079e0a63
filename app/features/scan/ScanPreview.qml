pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Scan

/// Selection of the found words.
FocusScope {
    id: view
    required property ScanViewModel model
    readonly property int selected: model.state.selected.length
    readonly property int addable: model.state.addableCount

    Announcement {
        text: Tr.wordbooks.wordCount(list.count)
            + (view.addable ? "" : "\n" + Tr.scan.noMatches)
    }
    Column {
        id: head
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width, Theme.measure) - 40
        Paragraph {
            visible: view.model.state.notCheckedCount
            text: Tr.scan.notChecked(view.model.state.notCheckedCount)
            leading: 1.5
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Paragraph {
            visible: !Theme.isLow(view.height)     // the words need the place
            text: Tr.scan.reviewHint
            leading: 1.5
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Item {
            width: parent.width
            height: Theme.forText(48)
            AuthCheckboxRow {
                objectName: "scan-select-all"
                x: 16
                anchors.verticalCenter: parent.verticalCenter
                text: Tr.scan.selectAll(view.selected, view.addable)
                enabled: view.addable && !view.model.busy
                checked: view.addable && view.selected === view.addable
                partial: view.selected
                onClicked: view.model.toggleAll()
            }
            ScanJlptPresetField {
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                enabled: !view.model.busy
                model: view.model
            }
        }
    }
    ScrollList {
        id: list
        objectName: "scan-preview-list"
        anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: bar.top }
        model: view.model.words
        delegate: ScanWordTile {
            required property extractedWord row
            required property int index
            objectName: "scan-word-tile-" + index
            width: ListView.view.contentWidth
            word: row
            selected: Array.from(view.model.state.selected).includes(row.key)
            onToggled: view.model.toggleSelection(row.key)
        }
    }
    CtaBar {
        id: bar
        anchors.bottom: parent.bottom
        primary: QueltaButton {
            objectName: "scan-add-button"
            text: Tr.scan.addSelected(view.selected)
            icon.name: "plus"
            enabled: view.selected
            busy: view.model.busy
            onClicked: view.model.addSelected()
        }
        secondary: QueltaButton {
            objectName: "scan-edit-button"
            kind: QueltaButton.Outline
            text: Tr.scan.editAndAdd
            icon.name: "pencil"
            enabled: view.selected && !view.model.busy
            onClicked: Nav.push("/words/scan/edit", view.model)
        }
    }
}
