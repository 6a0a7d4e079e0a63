pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// Choice of a profile to use or edit.
QueltaSheet {
    id: sheet
    required property GameProfileController profiles

    title: Tr.gameOcr.profileSelect
    spacing: 8
    onRejected: Nav.pop()
    function choose(id: string): void { Nav.pop(); profiles.select(id) }

    PickerSheetRow {
        objectName: "game-profile-select-temporary"
        text: Tr.gameOcr.temporaryProfile
        selected: !sheet.profiles.state.activeId
        singleSelect: true
        focus: selected
        onClicked: sheet.choose("")
    }
    Repeater {
        model: sheet.profiles.state.profiles
        Item {
            id: entry
            required property captureProfile modelData
            required property int index
            width: parent.width; height: row.height
            PickerSheetRow {
                id: row
                objectName: "game-profile-select-option-" + entry.index
                width: parent.width - 52
                text: entry.modelData.name
                selected: entry.modelData.id === sheet.profiles.state.activeId
                singleSelect: true
                focus: selected
                onClicked: sheet.choose(entry.modelData.id)
            }
            QueltaButton {
                objectName: "game-profile-select-edit-" + entry.index
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                kind: QueltaButton.FramedIcon
                size: 44
                text: Tr.gameOcr.profileEdit
                icon.name: "pencil"
                onClicked: { Nav.pop(); sheet.profiles.edit(entry.modelData.id) }
            }
        }
    }
}
