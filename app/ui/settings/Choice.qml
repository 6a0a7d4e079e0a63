pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings

// One of a few values, under its title.
Column {
    id: choice
    property alias title: title.text
    required property var options
    required property var current
    property string keyPrefix
    signal chosen(var value)
    width: parent ? parent.width : 320
    spacing: 8

    Label { id: title; font: Theme.titleSmall }
    Row {
        spacing: 8
        Repeater {
            model: choice.options
            QueltaButton {
                required property var modelData
                objectName: choice.keyPrefix + "-" + modelData.value
                kind: QueltaButton.Chip
                selected: modelData.value === choice.current
                text: modelData.label
                onClicked: choice.chosen(modelData.value)
            }
        }
    }
}
