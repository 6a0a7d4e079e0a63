import Quelta.Kit

/// Lets the value of a control be chosen from a few, in a sheet.
SheetOpener {
    id: picker
    property string title
    property string description
    property var options: []           // each with `value`, `label` and `key`
    property var current
    signal picked(var value)

    readonly property int place: options.findIndex(option => option.value === current)
    readonly property string label: place < 0 ? "" : options[place].label
    function choose() { open("Kit/OptionPickerSheet", { title, description, options, selected: place }) }
    onAnswered: place => { if (place !== picker.place) picked(options[place].value) }
}
