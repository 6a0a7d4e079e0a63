pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Cards

/// A cloze sentence. The word fills the gap once it is revealed.
KanjiText {
    id: sentence
    property string word
    // width of the gap before and after, so that the lines break equally
    property real room: 64

    width: parent ? parent.width : implicitWidth
    horizontalAlignment: Text.AlignHCenter
    leading: 1.6
    font: Theme.titleLarge
    placeholder: "____"
    gap: Item {
        objectName: "quiz-example-blank"
        width: sentence.room + 8
        height: nothing.height
        baselineOffset: nothing.baselineOffset
        Label { id: nothing; text: " "; font: sentence.font }
        KanjiText {
            id: solution
            x: (parent.width - width) / 2
            visible: text
            text: sentence.word
            font: sentence.font
            color: Theme.accent
        }
        Rectangle {
            x: 4
            y: parent.height + 2
            width: parent.width - 8
            height: 2
            color: sentence.word ? Theme.accent : Theme.mutedForeground
        }
    }
}
