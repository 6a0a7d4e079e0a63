pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Chooses one of a few options. It closes with the place of the chosen one, so that every value
/// can be offered, "none" too.
QueltaSheet {
    id: sheet
    property OptionPicker picker       // the control's, if a control asks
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
            focus: index === Math.max(0, sheet.selected)
            KeyNavigation.up: rows.itemAt(index - 1)
            KeyNavigation.down: rows.itemAt(index + 1)
            onClicked: Nav.pop(index)
        }
    }
}
