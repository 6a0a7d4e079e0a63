pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Scan

QueltaSheet {
    id: sheet
    required property ScanViewModel model

    title: Tr.scan.jlptPresetTitle
    description: Tr.scan.jlptPresetHint
    tall: true
    spacing: 8
    onRejected: Nav.pop()
    Repeater {
        model: 6
        PickerSheetRow {
            required property int index
            readonly property int level: index + 1
            objectName: "scan-jlpt-preset-" + (level <= 5 ? level : "none")
            text: level <= 5 ? "N" + level : Tr.scan.jlptPresetUnclassified
            multiSelect: true
            selected: Array.from(sheet.model.state.jlptPreset).includes(level)
            onClicked: sheet.model.toggleLevel(level)
        }
    }
}
