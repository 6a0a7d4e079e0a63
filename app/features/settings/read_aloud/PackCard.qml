import QtQuick
import Quelta.Settings

/// A downloadable voice pack. State and action always have the same place, so nothing moves.
CardFrame {
    id: card
    required property VoicePackModel pack
    property string key
    property string description
    property string downloadSize
    readonly property int phase: pack.state.phase
    readonly property bool running: phase === VoicePackPhase.Downloading
        || phase === VoicePackPhase.Paused

    width: parent ? parent.width : implicitWidth
    implicitWidth: 720
    implicitHeight: column.height + 32

    Column {
        id: column
        x: 16; y: 16
        width: parent.width - 32
        Paragraph { leading: 1.5; text: card.description; color: Theme.mutedForeground }
        Gap { height: 12 }
        Item {      // separator that becomes the progress bar
            width: parent.width; height: 4
            Divider { visible: !card.running; y: 2 }
            QueltaProgressBar {
                visible: card.running
                value: card.pack.state.progress
                fill: card.phase === VoicePackPhase.Paused ? Theme.mutedForeground : Theme.accent
            }
        }
        Gap { height: 12 }
        Item {
            width: parent.width; height: actions.height
            Row {
                anchors.verticalCenter: parent.verticalCenter
                spacing: 8
                Icon {
                    visible: name
                    anchors.verticalCenter: parent.verticalCenter
                    name: card.phase === VoicePackPhase.Ready ? "circle-check"
                        : card.phase === VoicePackPhase.Failed ? "circle-alert"
                        : ""
                    color: card.phase === VoicePackPhase.Ready ? Theme.accent : Theme.error
                }
                Label {
                    objectName: card.key + "-state"
                    anchors.verticalCenter: parent.verticalCenter
                    font: Theme.face(14, 500, 0)
                    color: card.phase === VoicePackPhase.Failed ? Theme.error : Theme.ink
                    text: {
                        switch (card.phase) {
                        case VoicePackPhase.Downloading: return Tr.settings.voiceDownloading(
                            Math.round(card.pack.state.progress * 100)
                        )
                        case VoicePackPhase.Paused: return Tr.download.statusPaused
                        case VoicePackPhase.Ready: return Tr.settings.voiceReady
                        case VoicePackPhase.Failed: return Tr.settings.voiceDownloadFailed
                        default: return ""
                        }
                    }
                }
            }
            Row {
                id: actions
                anchors.right: parent.right
                spacing: 8
                QueltaButton {
                    objectName: card.key + "-download"
                    visible: card.phase === VoicePackPhase.Absent
                        || card.phase === VoicePackPhase.Failed
                    icon.name: "download"; text: Tr.settings.voiceDownload(card.downloadSize)
                    onClicked: card.pack.install()
                }
                QueltaButton {
                    objectName: card.key + "-pause-resume"
                    visible: card.running
                    kind: card.phase === VoicePackPhase.Paused
                        ? QueltaButton.Primary
                        : QueltaButton.Outline
                    text: card.phase === VoicePackPhase.Paused
                        ? Tr.download.resume
                        : Tr.download.pause
                    onClicked: card.phase === VoicePackPhase.Paused
                        ? card.pack.resume()
                        : card.pack.pause()
                }
                QueltaButton {
                    objectName: card.key + "-cancel"
                    visible: card.running
                    kind: QueltaButton.Outline
                    text: Tr.common.cancel
                    onClicked: card.pack.cancel()
                }
                QueltaButton {
                    objectName: card.key + "-delete"
                    visible: card.phase === VoicePackPhase.Ready
                    kind: QueltaButton.Outline
                    text: Tr.settings.voiceDelete
                    busy: card.pack.state.deleting
                    onClicked: card.pack.remove()
                }
            }
        }
    }
}
