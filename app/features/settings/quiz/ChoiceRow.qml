import Quelta.Settings.Quiz

/// A setting with a few values, in a sheet that also explains it. A value that was chosen elsewhere
/// shows too.
PickerRow {
    property string prefix                          // of the keys
    property var values: []
    function nameOf(value: var): string { return value.toString() }

    objectName: prefix + "-row"
    value: nameOf(current)
    options: Array.from(values, (value, place) => ({
        value, label: nameOf(value), key: prefix + "-" + place
    }))
}
