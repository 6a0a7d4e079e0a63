import QtQuick
import Quelta.GameOcr

/// Status of the recognition, if an action is needed or something is wrong.
Rectangle {
    id: line
    required property int note         // a GameNote
    readonly property bool helpful: {
        switch (note) {
        case GameNote.Unreadable: case GameNote.Wayland: case GameNote.RegionMissing:
        case GameNote.GameMissing: case GameNote.DisplayChanged: case GameNote.JapaneseUnavailable:
        case GameNote.TargetMissing: case GameNote.TargetAmbiguous:
        case GameNote.CaptureUnavailable: return true
        default: return false
        }
    }
    readonly property bool calm: note === GameNote.Busy || note === GameNote.Cancelled
        || note === GameNote.AiReading || note === GameNote.AiPaused

    visible: GameMessages.isNews(note) && (note !== GameNote.Busy || busyDelay.elapsed)
    width: parent ? parent.width : implicitWidth
    implicitHeight: Math.max(44, label.height + 22)
    radius: 8
    color: Theme.subtleFill
    Announcement { text: label.text }
    BusyDelay { id: busyDelay; busy: line.note === GameNote.Busy }
    Icon {
        x: 14
        anchors.verticalCenter: parent.verticalCenter
        name: line.helpful ? "triangle-alert" : line.calm ? "info" : "circle-alert"
        color: line.helpful ? Theme.warning : line.calm ? Theme.mutedForeground : Theme.error
    }
    Label {
        id: label
        x: 42
        width: parent.width - 14 - x
        anchors.verticalCenter: parent.verticalCenter
        wrapMode: Text.Wrap
        leading: 1.4
        text: GameMessages.of(line.note)
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
}
