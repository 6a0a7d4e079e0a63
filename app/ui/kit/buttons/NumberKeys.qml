pragma Singleton
import QtQuick

/// Keys 1, 2, 3… for choices in a row.
QtObject {
    /// The chosen number, from 1 to `count`, or 0.
    function chosen(event: var, count: int): int {
        const number = event.key - Qt.Key_0
        if (
            event.isAutoRepeat
                || event.modifiers & ~Qt.KeypadModifier
                || number < 1
                || number > count
        )
            return 0
        event.accepted = true
        return number
    }
}
