import QtQuick
import Quelta.Scan

/// Field for the selected JLPT levels.
FilterField {
    id: field
    required property ScanViewModel model
    readonly property list<int> levels: model.state.jlptPreset

    objectName: "scan-jlpt-preset"
    text: {
        if (!levels.length) return Tr.scan.jlptPresetEmpty
        const first = levels[0] <= 5 ? "N" + levels[0] : Tr.scan.jlptPresetUnclassified
        return levels.length > 1 ? first + " + " + (levels.length - 1) : first
    }
    Accessible.name: Tr.wordForm.jlptLevel + ", " + text
    onClicked: sheet.open("Scan/JlptPresetSheet", { model })
    SheetOpener { id: sheet }
}
