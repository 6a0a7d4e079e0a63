pragma Singleton
import QtQuick

/// The hovered control with a tooltip.
QtObject {
    property Item control
    property string text

    function enter(item, tip) { control = item; text = tip }
    function leave(item) { if (control === item) control = null }
}
