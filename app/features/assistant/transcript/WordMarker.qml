import QtQuick
import Quelta.Assistant

/// Separator before another word of a quiz.
Item {
    id: marker
    property string term
    readonly property real side: (width - label.width) / 2 - 12

    implicitHeight: Theme.forText(24)
    Divider { anchors.verticalCenter: parent.verticalCenter; width: marker.side }
    Label {
        id: label
        anchors.centerIn: parent
        text: Tr.assistant.quizWordMarker(marker.term)
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    Divider {
        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        width: marker.side
    }
}
