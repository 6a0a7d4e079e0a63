import Quelta.Kit
import QtQuick

/// Something that is on or off, in a frame of its own: among `SettingsRow`s stands a `PickerRow`. A
/// `setting` keeps the value by itself; otherwise the row only tells what the learner wishes.
QueltaSettingCard {
    id: row
    property var setting
    property bool value: setting?.value ?? false
    signal switched(bool value)

    onClicked: switched(!value)
    onSwitched: on => { if (setting) setting.value = on }
    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: value
    QueltaSwitch { on: row.value }
}
