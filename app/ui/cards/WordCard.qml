import QtQuick
import Quelta.Cards

/// A word in a list, with its reading and meaning visible or hidden until they are revealed.
Rectangle {
    id: card
    property wordResponse word
    property bool showReading: false
    property bool showMeaning: false
    property bool openable: true       // a click opens the word
    property bool marksMastered: false  // among words that are being learnt
    property bool revealed: false
    property string tourAnchorId       // for the reveal button
    signal opened()

    readonly property string shownAnswer: Spoken.list([
        showReading || revealed ? word.reading : "", showMeaning || revealed ? word.meaning : ""
    ])

    implicitHeight: head.height + answer.height + 24
    radius: 12
    color: Theme.cardSurface
    border { width: 1; color: term.tint ? Theme.outline : Theme.subtleFill }

    Pressable {
        id: term
        objectName: "word-card-term"
        enabled: card.openable
        anchors.fill: parent
        text: card.word.term
        tint: !enabled ? 0 : down ? 0.05 : hovered || visualFocus ? 0.025 : 0
        onClicked: card.opened()
        Accessible.description: Spoken.list([
            card.shownAnswer, mastered.visible ? mastered.Accessible.name : "",
            leech.visible ? leech.Accessible.name : ""
        ])
        background: Item {
            StateTint { control: term; radius: card.radius }
            FocusRing { corner: card.radius; visible: term.ringed }
        }
    }
    Announcement { text: card.revealed && reveal.activeFocus ? card.shownAnswer : "" }
    Item {
        id: head
        x: 16
        y: 12
        width: card.width - 32
        height: Math.max(32, label.height)
        Label {
            id: label
            width: parent.width - (tools.width ? tools.width + 4 : 0)
            anchors.verticalCenter: parent.verticalCenter
            wrapMode: Text.Wrap
            text: card.word.term
            font: Theme.titleMedium
            Accessible.ignored: card.openable
        }
        Row {
            id: tools
            // aligns the icon, not its button, with the text
            x: parent.width - width + (reveal.visible ? 7 : 0)
            height: parent.height
            spacing: 4
            Icon {
                id: mastered
                objectName: "word-card-mastered"
                visible: card.marksMastered && card.word.mastered
                anchors.verticalCenter: parent.verticalCenter
                name: "graduation-cap"
                color: Theme.mutedForeground
                Accessible.role: Accessible.Graphic
                Accessible.name: Tr.words.scopeMastered
                Accessible.ignored: card.openable
            }
            LeechMark {
                id: leech
                visible: card.word.leech
                anchors.verticalCenter: parent.verticalCenter
                Accessible.ignored: card.openable
            }
            QueltaButton {
                id: reveal
                objectName: "word-card-reveal"
                TourAnchor.identifier: card.tourAnchorId
                visible: !(card.showReading && card.showMeaning)
                anchors.verticalCenter: parent.verticalCenter
                kind: QueltaButton.GhostCompact
                text: Tr.quiz.reveal
                icon.name: card.revealed ? "eye" : "eye-closed"
                icon.color: card.revealed ? Theme.accent : Theme.mutedForeground
                onClicked: card.revealed = !card.revealed
                Accessible.name: card.word.term + ", " + text
                Accessible.checkable: true
                Accessible.checked: card.revealed
            }
        }
    }
    Item {
        id: answer
        x: 40
        y: 12 + head.height
        width: card.width - x - 16
        height: lines.height ? lines.height + 4 : 0
        clip: growing.running
        Behavior on height {
            NumberAnimation { id: growing; duration: Theme.normal; easing.type: Easing.OutCubic }
        }
        Column {
            id: lines
            y: 4
            width: parent.width
            spacing: 2
            Paragraph {
                objectName: "word-card-reading"
                visible: card.showReading || card.revealed
                text: card.word.reading
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            Paragraph {
                objectName: "word-card-meaning"
                visible: card.showMeaning || card.revealed
                text: card.word.meaning
                color: Theme.accent
            }
        }
    }
}
