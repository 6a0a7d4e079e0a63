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
        model: sheet.options
        PickerSheetRow {
            required property var modelData
            required property int index
            objectName: modelData.key ?? ""
            text: modelData.label
            description: modelData.description ?? ""
            icon.name: modelData.iconName ?? ""
            note: modelData.note ?? ""
            selected: index === sheet.selected
            singleSelect: sheet.selected >= 0
            focus: index === Math.max(0, sheet.selected)
            KeyNavigation.up: rows.itemAt(index - 1)
            KeyNavigation.down: rows.itemAt(index + 1)
            onClicked: Nav.pop(index)
        }
    }
}
