import QtQuick
import Quelta.Cards

/// An example sentence. A click shows its reading and meaning.
Pressable {
    id: row
    required property int index
    required property exampleSentence example
    property bool revealed: false

    objectName: "quiz-example-row-" + index
    text: example.sentence
    width: parent ? parent.width : implicitWidth
    padding: 12
    onClicked: revealed = !revealed
    Accessible.checkable: true
    Accessible.checked: revealed

    background: Rectangle {
        radius: 8
        color: Theme.subtleFill
        FocusRing { visible: row.ringed }
    }
    Announcement {
        text: row.revealed && row.activeFocus
            ? Spoken.list([row.example.reading, row.example.meaning])
            : ""
    }
    contentItem: Column {
        spacing: 4
        Item {
            width: parent.width
            height: Math.max(sentence.height, voice.height)
            KanjiText {
                id: sentence
                width: parent.width - voice.width - 8
                anchors.verticalCenter: parent.verticalCenter
                text: row.example.sentence
                leading: 1.5
            }
            ReadAloudButton {
                id: voice
                objectName: "quiz-example-read-aloud-" + row.index
                anchors.right: parent.right
                size: 24
                icon.width: 16
                spoken: row.example.sentence
                reading: row.example.reading ?? ""
                sentence: true
            }
        }
        HiddenLine {
            visible: text
            text: row.example.reading ?? ""
            revealed: row.revealed
            color: Theme.mutedForeground
        }
        HiddenLine {
            visible: text
            text: row.example.meaning ?? ""
            revealed: row.revealed
            color: Theme.accent
        }
    }
}
