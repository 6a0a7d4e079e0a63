pragma Singleton
import QtQuick

/// The control under the pointer that has more to say than it shows.
QtObject {
    property Item control
    property string text

    function enter(item, tip) { control = item; text = tip }
    function leave(item) { if (control === item) control = null }
}
