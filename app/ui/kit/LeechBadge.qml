import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Says that the learner keeps failing this word.
Rectangle {
    implicitWidth: label.x + label.implicitWidth + 8
    implicitHeight: Math.max(14, label.implicitHeight) + 8
    radius: 4
    color: Theme.fade(Theme.warning, 0.12)
    Icon { x: 8; anchors.verticalCenter: parent.verticalCenter; name: "triangle-alert"; size: 14; color: Theme.warning }
    Label { id: label; x: 26; anchors.verticalCenter: parent.verticalCenter; text: Tr.wordDetail.leech; font: Theme.labelLarge; color: Theme.warning }
}
