pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Selector for one of the five JLPT levels.
Column {
    id: control
    property int level
    property string keyPrefix
    signal chosen(int level)

    width: parent ? parent.width : 320
    spacing: 8
    Label { text: Tr.auth.jlptLevel; font: Theme.bodySmall; Accessible.ignored: true }
    Row {
        id: row
        width: parent.width
        spacing: 8
        Accessible.role: Accessible.Grouping
        Accessible.name: Tr.auth.jlptLevel
        Repeater {
            id: cells
            model: [5, 4, 3, 2, 1]
            QueltaButton {
                required property int modelData
                required property int index
                readonly property bool current: modelData === control.level
                objectName: control.keyPrefix + "-jlpt-" + modelData
                kind: current ? QueltaButton.Primary : QueltaButton.Outline
                width: (row.width - 4 * row.spacing) / 5
                implicitHeight: Math.max(40, implicitContentHeight + 8)
                text: "N" + modelData
                onClicked: control.chosen(modelData)
                Accessible.role: Accessible.RadioButton
                Accessible.checkable: true
                Accessible.checked: current
                KeyNavigation.left: cells.itemAt(index - 1)
                KeyNavigation.right: cells.itemAt(index + 1)
            }
        }
    }
    Paragraph { text: Tr.auth.jlptHint; font: Theme.bodySmall; color: Theme.mutedForeground }
}
