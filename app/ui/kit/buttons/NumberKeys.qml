pragma Singleton
import QtQuick

/// Answers that stand in a row are also given by the keys 1, 2, 3…
QtObject {
    /// Which of so many was chosen, from 1 on, or 0.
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
