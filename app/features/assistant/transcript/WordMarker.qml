import QtQuick
import Quelta.Assistant

/// Separator before another word of a quiz.
Item {
    id: marker
    property string term
    readonly property real side: (width - label.width) / 2 - 12

    implicitHeight: 24
    Divider { y: 12; width: marker.side }
    Label {
        id: label
        anchors.centerIn: parent
        text: Tr.assistant.quizWordMarker(marker.term)
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    Divider { anchors.right: parent.right; y: 12; width: marker.side }
}
