import QtQuick
import Quelta.Assistant

/// Current activity of the assistant, with the elapsed time.
Column {
    id: line
    property int stage
    property var startedAt             // empty before the first step
    property bool slow: false
    property int seconds: 0
    readonly property string label: stage === AssistantStage.ReadingData ? Tr.aiProgress.readingData
        : stage === AssistantStage.Composing ? Tr.aiProgress.composing
        : Tr.aiProgress.thinking
    readonly property string elapsed: seconds < 3
        ? ""
        : " · "
            + (
                seconds < 60
                    ? Tr.aiProgress.elapsedSeconds(seconds)
                    : Tr.aiProgress.elapsedMinutes(Math.floor(seconds / 60), seconds % 60)
            )

    function count() { seconds = startedAt ? ElapsedTime.secondsSince(startedAt) : 0 }
    onStartedAtChanged: count()
    Timer {
        running: line.visible && !!line.startedAt
        interval: 1000
        repeat: true
        onTriggered: line.count()
    }

    Item {
        width: parent.width
        height: Theme.forText(24)
        Accessible.role: Accessible.StaticText
        Accessible.name: line.label
        ButtonSpinner { id: spinner; anchors.verticalCenter: parent.verticalCenter; size: 16 }
        Label {
            anchors { left: spinner.right; leftMargin: 8; verticalCenter: parent.verticalCenter }
            text: line.label + line.elapsed
            font: Theme.bodyLarge
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
    }
    Paragraph {
        visible: line.slow
        topPadding: 4
        text: Tr.aiProgress.slow
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
}
