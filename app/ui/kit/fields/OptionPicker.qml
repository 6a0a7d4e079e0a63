import Quelta.Kit

/// Chooses the value of a control in a sheet. The options may change while it is open.
SheetOpener {
    id: picker
    property string title
    property string description
    // each with `value`, `label`, `key`, and optionally `iconName`, `description` and `note`
    property var options: []
    property var current
    signal picked(var value)

    readonly property int place: options.findIndex(option => option.value === current)
    readonly property string label: place < 0 ? "" : options[place].label
    function choose() {
        open("Kit/OptionPickerSheet", { title, description, picker, selected: place })
    }
    onAnswered: place => { if (place !== picker.place) picked(options[place].value) }
}
