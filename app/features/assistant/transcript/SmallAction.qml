import QtQuick
import Quelta.Assistant

/// One of the things that can be done with a message.
QueltaButton {
    property bool on: false
    focusPolicy: Qt.TabFocus           // whoever is writing goes on writing
    kind: QueltaButton.GhostCompact
    size: 36
    icon.width: 16
    icon.color: on ? Theme.accent : Theme.mutedForeground
}
