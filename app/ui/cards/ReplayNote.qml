import QtQuick
import Quelta.Cards

/// Says that looking back changes nothing.
Row {
    anchors.horizontalCenter: parent?.horizontalCenter
    spacing: 8
    Icon {
        anchors.verticalCenter: parent.verticalCenter
        name: "info"
        size: 16
        color: Theme.mutedForeground
    }
    Label { text: Tr.quizHistory.replayNote; font: Theme.bodySmall; color: Theme.mutedForeground }
}
