pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Menu of sort orders below its button. Returns the index of the selected one.
AnchoredPopover {
    id: menu
    required property rect button      // in window coordinates
    property var options: []           // each with `label`, `key`, and `iconName` or `mark`
    property int selected: -1

    readonly property real widest: Math.ceil(
        Math.max(72, ...options.map(option => measure.advanceWidth(option.label)))
    )
    anchor: Qt.point(button.right - rows.width, button.bottom - 4)
    spared: button.height - 8
    radius: 12
    Accessible.role: Accessible.PopupMenu

    FontMetrics { id: measure; font: Theme.bodyMedium }
    Column {
        id: rows
        padding: 4
        Repeater {
            id: items
            model: menu.options
            SortOptionRow {
                required property var modelData
                required property int index
                objectName: modelData.key ?? ""
                width: menu.widest + besideText + 24
                text: modelData.label
                mark: modelData.mark ?? ""
                icon.name: modelData.iconName ?? ""
                selected: index === menu.selected
                focus: index === Math.max(0, menu.selected)
                KeyNavigation.up: items.itemAt(index - 1)
                KeyNavigation.down: items.itemAt(index + 1)
                onClicked: Nav.pop(index)
            }
        }
    }
}
