import Quelta.Kit

/// Settings row whose options open in a sheet.
SettingsRow {
    id: row
    // each with `value`, `label` and `key`; those of a switch if unset
    property alias options: picker.options
    property alias current: picker.current
    property alias description: picker.description
    property var setting                       // a `Setting` to bind to
    // doesn't open itself: the page opens it after its own checks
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
        options: [
            { value: true, label: Tr.common.on, key: row.objectName.replace("-row", "-yes") },
            { value: false, label: Tr.common.off, key: row.objectName.replace("-row", "-no") }
        ]
        onPicked: value => row.picked(value)
    }
}
