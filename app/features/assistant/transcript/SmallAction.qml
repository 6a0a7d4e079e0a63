import QtQuick
import Quelta.Assistant

/// An action for a message.
QueltaButton {
    property bool on: false
    focusPolicy: Qt.TabFocus           // a click doesn't take the focus from the text field
    kind: QueltaButton.GhostCompact
    size: 36
    icon.width: 16
    icon.color: on ? Theme.accent : Theme.mutedForeground
}
