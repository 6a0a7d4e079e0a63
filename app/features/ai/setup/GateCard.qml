import QtQuick
import Quelta.Ai

/// A missing setup step with its button.
QueltaEmptyState {
    id: card
    property alias label: button.text
    property alias actionKey: button.objectName
    signal accepted()

    anchors.fill: parent
    large: true
    signColor: Theme.accent
    titleFont: Theme.titleMedium
    messageFont: Theme.bodySmall
    QueltaButton {
        id: button
        width: Theme.forText(214)
        focus: true
        onClicked: card.accepted()
    }
}
