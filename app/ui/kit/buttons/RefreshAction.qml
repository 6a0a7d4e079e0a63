import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Loads a page again. Its arrows turn once, for what comes may look as before.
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
