import Quelta.Kit
import QtQuick

/// Animated busy indicator.
Icon {
    id: spinner
    name: visible ? "loader-circle" : ""
    size: 20
    stroke: 2
    color: Theme.mutedForeground
    RotationAnimator on rotation {
        from: 0
        to: 360
        duration: 900
        loops: Animation.Infinite
        running: spinner.visible
    }
}
