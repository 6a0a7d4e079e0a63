import Quelta.Kit

/// A setting with a few values: shows the present one, and all of them in a sheet.
SettingsRow {
    id: row
    property var options: []               // each with `value`, `label` and `key`
    property var current
    property string description
    property bool guarded: false           // does not open by itself: its page does, once nothing speaks against it
    signal picked(var value)

    readonly property int place: options.findIndex(option => option.value === current)
    value: place < 0 ? "" : options[place].label
    onClicked: if (!guarded) open()
    function open() {
        sheet.open("Kit/OptionPickerSheet", { title: text, description: description, options: options, selected: place })
    }
    SheetOpener { id: sheet; onAnswered: place => { if (place !== row.place) row.picked(row.options[place].value) } }
}
