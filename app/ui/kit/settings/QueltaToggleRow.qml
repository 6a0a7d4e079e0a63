import Quelta.Kit
import QtQuick

/// Toggle in a frame of its own; inside a list of settings use `PickerRow`. Binds to a `setting`,
/// or only signals clicks.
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
