pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Single choice from a list. Returns the index, since values may be "none".
QueltaSheet {
    id: sheet
    property OptionPicker picker       // set if a control has opened the sheet
    property var options: picker?.options ?? []
    property int selected: -1

    spacing: 8
    onRejected: Nav.pop()
    Repeater {
        id: rows
        model: sheet.options.length    // the rows stay while an option changes
        PickerSheetRow {
            id: row
            required property int index
            readonly property var option: sheet.options[index] ?? {}
            property string news
            objectName: option.key ?? ""
            text: option.label ?? ""
            description: option.description ?? ""
            icon.name: option.iconName ?? ""
            note: option.note ?? ""
            onNoteChanged: if (activeFocus) news = note
            selected: index === sheet.selected
            singleSelect: sheet.selected >= 0
            focus: index === Math.max(0, sheet.selected)
            KeyNavigation.up: rows.itemAt(index - 1)
            KeyNavigation.down: rows.itemAt(index + 1)
            onClicked: Nav.pop(index)
            Announcement { text: row.news }
        }
    }
}
