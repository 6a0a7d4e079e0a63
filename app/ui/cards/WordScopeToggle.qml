import QtQuick
import Quelta.Cards

/// Switches a list between active and mastered words, with the number of each.
QueltaButton {
    id: control
    property int scope: WordListScope.Active
    property var activeCount: null     // `null` while unknown
    property var masteredCount: null
    signal opened()
    signal chosen(int scope)

    objectName: "words-scope-toggle-button"
    kind: QueltaButton.Ghost
    text: Tr.words.scopeSwitch
    icon.name: picker.options[picker.place].iconName
    icon.width: 20
    onClicked: { opened(); picker.choose() }
    Accessible.description: picker.options[picker.place].label

    OptionPicker {
        id: picker
        title: control.text
        current: control.scope
        options: [
            {
                value: WordListScope.Active, label: Tr.words.scopeActive, iconName: "book-open",
                note: String(control.activeCount ?? "–"), key: "word-scope-sheet-active"
            },
            {
                value: WordListScope.Mastered, label: Tr.words.scopeMastered,
                iconName: "graduation-cap", note: String(control.masteredCount ?? "–"),
                key: "word-scope-sheet-mastered"
            }
        ]
        onPicked: scope => control.chosen(scope)
    }
}
