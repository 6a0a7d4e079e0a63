import QtQuick
import Quelta.Cards

/// Tells that replays don't affect the progress.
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
