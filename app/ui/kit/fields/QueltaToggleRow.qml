import Quelta.Kit
import QtQuick

/// A setting that is on or off. It only tells what the learner wishes: its owner keeps the value.
QueltaSettingCard {
    id: row
    property bool value: false
    signal switched(bool value)

    onClicked: switched(!value)
    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: value
    QueltaSwitch { on: row.value }
}
