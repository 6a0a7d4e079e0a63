import QtQuick
import Quelta.Cards

/// A choice for the gap. After the answer it shows whether it was right, and its meaning, for which
/// space is reserved.
Item {
    id: tile
    required property int index
    property string term
    property string reading
    property string meaning
    property bool revealed: false
    property bool answer: false
    property bool picked: false
    property bool tight: false
    property real shown: height         // the upper part that is visible without scrolling
    property string keyPrefix
    readonly property Item ground: base
    property Item above                 // target of the arrow keys
    property Item below
    signal chosen()

    readonly property bool solved: revealed && answer
    readonly property bool missed: revealed && picked && !answer
    readonly property color ink: solved ? Theme.accent : missed ? Theme.error : Theme.ink
    width: parent ? parent.width : implicitWidth
    implicitHeight: Math.max(
        tight ? 64 : 68, 24 + word.implicitHeight + lines.spacing + detail.implicitHeight
    )
    opacity: !revealed || solved || missed ? 1 : 0.6

    Pressable {
        id: base
        objectName: tile.keyPrefix + "-" + tile.index
        anchors.fill: parent
        text: tile.term
        enabled: !tile.revealed
        onClicked: tile.chosen()
        KeyNavigation.up: tile.above
        KeyNavigation.down: tile.below
        Accessible.description: tile.solved ? Tr.quizHistory.replayCorrect
            : tile.missed ? Tr.quizHistory.replayWrong
            : ""
        background: Rectangle {
            radius: 8
            color: "transparent"
            border {
                width: tile.solved || tile.missed ? 2 : 1
                color: tile.solved || tile.missed ? tile.ink : Theme.outline
            }
            StateTint { control: base; radius: 8 }
            FocusRing { corner: 8; visible: base.ringed }
        }
    }
    Column {
        id: lines
        x: 16
        y: Math.max(12, Math.round((tile.shown - height) / 2))
        width: parent.width - (voice.visible ? 72 : 32)
        spacing: tile.tight ? 4 : 7
        Label {
            id: word
            visible: !tile.revealed
            width: parent.width
            wrapMode: Text.Wrap
            text: tile.term
            font: Theme.titleMedium
            Accessible.ignored: true
        }
        KanjiText {
            visible: tile.revealed
            width: parent.width
            text: tile.term
            font: Theme.titleMedium
            color: tile.ink
        }
        Paragraph {
            id: detail
            objectName: tile.keyPrefix + "-detail-" + tile.index
            visible: tile.revealed && text
            text: tile.reading + (tile.reading && tile.meaning ? " · " : "") + tile.meaning
            font: Theme.labelLarge
            color: Theme.mutedForeground
        }
    }
    ReadAloudButton {
        id: voice
        objectName: tile.keyPrefix + "-read-aloud-" + tile.index
        visible: tile.revealed
        anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter }
        size: 28
        spoken: tile.term
        reading: tile.reading
    }
}
