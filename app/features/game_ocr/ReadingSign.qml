import QtQuick
import Quelta.GameOcr

/// Indicator of a running recognition.
Rectangle {
    width: 16; height: 16; radius: 8
    color: Theme.fade(Theme.accent, 0.25)
    Rectangle { anchors.centerIn: parent; width: 8; height: 8; radius: 4; color: Theme.accent }
}
