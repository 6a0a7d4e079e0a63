import Quelta.Settings.Quiz

/// Settings row with an explanation in its sheet. Also shows a value that isn't among its options.
PickerRow {
    property string prefix                          // of the object names
    property var values: []
    function nameOf(value: var): string { return value.toString() }

    objectName: prefix + "-row"
    value: nameOf(current)
    options: Array.from(values, (value, place) => ({
        value, label: nameOf(value), key: prefix + "-" + place
    }))
}
