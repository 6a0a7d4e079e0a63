import Quelta.Kit
import Quelta.Texts

/// Field for a JLPT level, chosen in a sheet. `null` for none.
PickerField {
    property var level: null
    property bool allowNone: false

    objectName: "word-form-jlpt-field"
    width: Theme.forText(132)
    text: Tr.wordForm.jlptLevel
    hint: Tr.wordForm.jlptNone
    value: level ? "N" + level : ""
    current: level
    options: [
        ...(
            allowNone
                ? [{ value: null, label: Tr.wordForm.jlptNone, key: "word-form-jlpt-none" }]
                : []
        ),
        ...Array.from([5, 4, 3, 2, 1], level => ({
            value: level, label: "N" + level, key: "word-form-jlpt-" + level
        }))
    ]
}
