import QtQuick
import Quelta.Assistant

/// Returns the focus to the composer, so that the user can always go on writing: when the assistant
/// starts to work, and when the focused control of the conversation disappears or is disabled.
Item {
    id: keeper
    required property Item view        // the conversation with the composer
    required property Composer composer
    required property bool working

    readonly property Item focused: composer.visible && view.activeFocus
        ? Window.activeFocusItem
        : null
    // The latest focused control. It stays the same after a click beside all controls, which leaves
    // only a surrounding scope focused.
    property Item control: null
    readonly property bool lost: focused && !(control?.visible && control.enabled)

    onFocusedChanged: if (
        focused && !(focused instanceof FocusScope) && !(focused instanceof FieldScope)
    ) control = focused
    Timer { running: keeper.lost; interval: 0; onTriggered: keeper.composer.focusField() }
    onWorkingChanged: if (working && focused) composer.focusField()

    /// Types a letter into the composer, or pastes, if the focused control takes no text, or none
    /// is focused.
    function type(event: var) {
        const paste = event.matches(StandardKey.Paste)
        const letter = event.text > " " && event.text !== "\x7f"
            && !(event.modifiers & ~(Qt.ShiftModifier | Qt.KeypadModifier))
        event.accepted = focused && (letter || paste)
        if (event.accepted) paste ? composer.paste() : composer.type(event.text)
    }
}
