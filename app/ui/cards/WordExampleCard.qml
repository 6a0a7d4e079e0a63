import QtQuick
import Quelta.Cards

/// A Japanese sentence or idiom. A click shows its reading and meaning.
Pressable {
    id: card
    property string reading
    property string meaning
    property bool spoken: true
    property string toggleLabel: Tr.wordDetail.exampleToggle
    property string markIcon           // icon before the text
    property string mark               // or a character instead of the icon
    property var linked: []            // related words
    readonly property string linkedWords: linked.length
        ? Tr.idiomBrowse.linkedWords + ": " + linked.join(", ")
        : ""
    property bool revealed: false
    property int size: 15  // font size of the sentence; the other lines are a little smaller

    width: parent ? parent.width : implicitWidth
    horizontalPadding: 16
    verticalPadding: 12
    onClicked: revealed = !revealed
    Accessible.name: text
    Accessible.description: toggleLabel
    Accessible.checkable: true
    Accessible.checked: revealed

    background: CardBackground { control: card }
    Announcement {
        text: card.revealed && card.activeFocus
            ? Spoken.list([card.reading, card.meaning, card.linkedWords])
            : ""
    }
    contentItem: Column {
        Item {
            width: parent.width
            height: Math.max(sentence.height, voice.height)
            MarkChip {
                id: sign
                visible: card.mark || card.markIcon
                anchors.verticalCenter: parent.verticalCenter
                text: card.mark
                iconName: card.markIcon
                Accessible.ignored: true
            }
            KanjiText {
                id: sentence
                x: sign.visible ? sign.width + 12 : 0
                width: parent.width - x - (card.spoken ? voice.width + 8 : 0)
                anchors.verticalCenter: parent.verticalCenter
                text: card.text
                font: Theme.face(card.size, 400, 0)
                leading: 1.5
            }
            ReadAloudButton {
                id: voice
                visible: card.spoken
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                spoken: card.text
                reading: card.reading
                sentence: true
            }
        }
        Item {
            width: parent.width
            height: card.revealed ? answer.height : 0
            clip: true
            Behavior on height {
                NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic }
            }
            Column {
                id: answer
                visible: parent.height
                x: sentence.x
                width: parent.width - x
                topPadding: 8
                spacing: 4
                Paragraph {
                    visible: text
                    text: card.reading
                    font: Theme.face(card.size - 2, 500, 0)
                    color: Theme.mutedForeground
                }
                Paragraph {
                    visible: text
                    text: card.meaning
                    font: Theme.face(card.size - 1, 400, 0)
                    color: Theme.accent
                }
                Row {
                    visible: card.linked.length
                    spacing: 6
                    Accessible.name: card.linkedWords
                    Icon {
                        anchors.verticalCenter: parent.verticalCenter
                        name: "book-a"
                        size: 14
                        color: Theme.mutedForeground
                    }
                    Label {
                        text: card.linked.join(", ")
                        font: Theme.bodySmall
                        color: Theme.mutedForeground
                        Accessible.ignored: true
                    }
                }
            }
        }
    }
}
