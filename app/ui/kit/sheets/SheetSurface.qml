import Quelta.Kit
import QtQuick

/// Surface of a sheet at the lower edge of the window, below which its lower corners are hidden.
Rectangle {
    width: parent.width
    height: parent.height + 24
    radius: 20
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }
    Shadow { radius: 20; blur: 32; strength: 0.2; drop: 0 }
}
