import QtQuick
import Quelta.Settings

/// A voice with a sample. The icon is active once the pack is installed.
Item {
    id: row
    required property VoicePackModel pack
    required property packVoice voice
    property bool last

    width: parent ? parent.width : implicitWidth
    implicitHeight: Theme.forText(52)
    Divider { visible: !row.last; anchors.bottom: parent.bottom }
    QueltaButton {
        objectName: "read-aloud-preview-" + row.voice.key
        x: -7       // aligns the icon with those of other rows
        anchors.verticalCenter: parent.verticalCenter
        kind: QueltaButton.GhostCompact
        text: Tr.settings.voicePreview
        Accessible.name: row.voice.name + ", " + text
        icon {
            name: "play"
            color: row.pack.state.phase === VoicePackPhase.Ready
                ? Theme.accent
                : Theme.mutedForeground
        }
        busy: row.pack.state.preparing === row.voice.id
        onClicked: row.pack.preview(row.voice.id)
    }
    Row {
        x: 30
        anchors.verticalCenter: parent.verticalCenter
        spacing: 8
        Label { id: name; text: row.voice.name; font: Theme.face(14, 500, 0) }
        Label {
            anchors.baseline: name.baseline
            text: row.voice.ownName
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
    }
    QueltaButton {
        objectName: "read-aloud-link-" + row.voice.key
        visible: row.voice.home
        x: parent.width - width + 8
        anchors.verticalCenter: parent.verticalCenter
        kind: QueltaButton.GhostCompact
        text: row.voice.ownName
        icon { name: "external-link"; width: 16; color: Theme.mutedForeground }
        onClicked: Qt.openUrlExternally(row.voice.home)
    }
}
