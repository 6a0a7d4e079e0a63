import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Reload button. Its icon turns once, since the new content may look the same.
QueltaButton {
    id: button
    kind: QueltaButton.Ghost
    text: Tr.common.refresh
    icon.name: "refresh-cw"
    onClicked: turn.restart()
    RotationAnimator {
        id: turn
        target: button.contentItem
        from: 0
        to: 360
        duration: Theme.time(600)
        easing.type: Easing.InOutCubic
    }
}
