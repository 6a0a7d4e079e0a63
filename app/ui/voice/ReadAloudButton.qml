import QtQuick
import Quelta.Voice

/// Reads a Japanese text aloud. It turns until the voice is heard.
QueltaButton {
    property alias spoken: speech.text
    property alias reading: speech.reading      // in kana, as the learner sees it
    property alias sentence: speech.sentence    // has another voice than a word

    kind: QueltaButton.GhostCompact
    text: Tr.common.readAloud
    icon.name: "volume-2"
    icon.color: Theme.mutedForeground
    busy: speech.preparing
    onClicked: ReadAloud.speak(speech)
    SpokenText { id: speech }
}
