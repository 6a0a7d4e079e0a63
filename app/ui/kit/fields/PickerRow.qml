import Quelta.Kit

/// A setting with a few values: shows the present one, and all of them in a sheet.
SettingsRow {
    id: row
    property alias options: picker.options     // each with `value`, `label` and `key`
    property alias current: picker.current
    property alias description: picker.description
    property var setting                       // a `Setting` that keeps the value by itself
    // does not open by itself: its page does, once nothing speaks against it
    property bool guarded: false
    signal picked(var value)

    value: picker.label
    onClicked: if (!guarded) open()
    function open() { picker.choose() }
    onPicked: value => { if (setting) setting.value = value }
    OptionPicker {
        id: picker
        title: row.text
        current: row.setting?.value
        onPicked: value => row.picked(value)
    }
}
