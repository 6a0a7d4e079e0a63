import QtQuick
import Quelta.Voice

/// Reads a Japanese text aloud. Shows a spinner until playback starts.
QueltaButton {
    property alias spoken: speech.text
    property alias reading: speech.reading      // in kana, as displayed
    property alias sentence: speech.sentence    // sentences have a voice setting of their own

    kind: QueltaButton.GhostCompact
    text: Tr.common.readAloud
    icon.name: "volume-2"
    icon.color: Theme.mutedForeground
    busy: speech.preparing
    onClicked: ReadAloud.speak(speech)
    SpokenText { id: speech }
}
