import QtQuick
import Quelta.Scan

/// Field for the selected JLPT levels.
Pressable {
    id: field
    required property ScanViewModel model
    readonly property list<int> levels: model.state.jlptPreset

    objectName: "scan-jlpt-preset"
    implicitHeight: Theme.forText(36)
    leftPadding: 12
    rightPadding: 10
    font: Theme.face(13, 600, 0)
    text: {
        if (!levels.length) return Tr.scan.jlptPresetEmpty
        const first = levels[0] <= 5 ? "N" + levels[0] : Tr.scan.jlptPresetUnclassified
        return levels.length > 1 ? first + " + " + (levels.length - 1) : first
    }
    Accessible.name: Tr.wordForm.jlptLevel + ", " + text
    onClicked: sheet.open("Scan/JlptPresetSheet", { model })
    SheetOpener { id: sheet }

    background: Rectangle {
        radius: 8
        color: "transparent"
        border { width: 1; color: Theme.outline }
        StateTint { control: field; radius: 8 }
        FocusRing { visible: field.ringed }
    }
    contentItem: Row {
        spacing: 6
        Label { anchors.verticalCenter: parent.verticalCenter; text: field.text; font: field.font }
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "chevron-down"
            size: 14
            color: Theme.mutedForeground
        }
    }
}
