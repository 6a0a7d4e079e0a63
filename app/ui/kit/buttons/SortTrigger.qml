import Quelta.Kit
import QtQuick

/// Shows the current sort order and opens the menu of the others. Selecting the current one again
/// is possible.
IconToggle {
    id: trigger
    // each with `value`, `label`, `key`, and `iconName` or `mark`
    property var options: []
    property var value
    signal picked(var value)

    readonly property int place: Math.max(0, options.findIndex(option => option.value === value))
    readonly property var current: options[place]
    on: menu.asking
    Accessible.checkable: false
    mark: current?.mark ?? ""
    icon.name: current?.iconName ?? ""
    onClicked: menu.open("Kit/SortMenu", {
        button: mapToItem(null, 0, 0, width, height),
        options,
        selected: options.length && options[place].value === value ? place : -1
    })
    SheetOpener { id: menu; onAnswered: place => trigger.picked(trigger.options[place].value) }
}
