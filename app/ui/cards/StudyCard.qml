pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Cards

/// A flashcard. A click flips it, and shows reading, meaning and examples below the word.
ScrollArea {
    id: card
    property string wordId
    property string term
    property string reading
    property string meaning
    property string notes
    property list<exampleSentence> examples
    property exampleSentence none
    property bool revealed: false
    property bool leech: false
    property bool hasTwin: false        // only the reading says which word is asked
    property bool showWritingPractice: false
    property real frame: height         // height in which the word is positioned
    property alias tapKey: base.objectName
    readonly property Item ground: base
    /// Accessible text of the answer.
    readonly property string answer: Spoken.word(card.term, card.reading, card.meaning, card.leech)
    signal tapped()

    property bool examplesOpen: false
    onWordIdChanged: examplesOpen = false
    onRevealedChanged: {
        if (!revealed) examplesOpen = false
        turned = true
    }
    property bool turned: false         // until the layout rests
    /// In a low window, or with large text, it takes the place of the word.
    function showAnswer(): void {
        contentY = revealed && column.needed > height
            ? Math.min(answer.y - 8, contentHeight - height)
            : 0
    }

    /// The examples open below what is visible if there is little place.
    onContentHeightChanged: if (examplesOpen) {
        const first = shown.itemAt(0)
        const end = first ? first.mapToItem(contentItem, 0, first.height).y + 8 : 0
        contentY = Math.max(contentY, Math.min(end, contentHeight) - height)
    }
    contentHeight: Math.max(height, column.height)

    component Line: Paragraph { horizontalAlignment: Text.AlignHCenter; leading: 1.4 }
    component Moving: NumberAnimation { duration: Theme.time(350); easing.type: Easing.OutQuart }

    CardGround {
        id: base
        width: card.width
        height: card.contentHeight
        text: card.revealed ? card.answer
            : card.hasTwin ? card.term + ", " + card.reading
            : card.term
        Accessible.description: card.revealed ? "" : Tr.quiz.tapToReveal
        onClicked: card.tapped()
    }
    Column {
        id: column
        width: Math.min(card.width - 48, Theme.forText(520))
        anchors.horizontalCenter: base.horizontalCenter
        onPositioningComplete: if (card.turned) {
            card.turned = rising.running
            card.showAnswer()
        }
        readonly property real needed: term.height + 24
            + (card.revealed ? answer.height - sentences.parent.height : 0) + 24

        Gap {
            // less if the answer doesn't fit otherwise, as with large text
            height: Math.round(Math.max(16, Math.min(
                card.frame * (card.examplesOpen ? 0.2 : 0.33), card.height - column.needed
            )))
            Behavior on height { Moving { id: rising } }
        }
        KanjiText {
            id: term
            objectName: "study-card-term"
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: card.term
            font: Theme.wordFace(text, width, 32, 42)
        }
        Gap { height: 24 }
        Label {
            objectName: "study-card-twin-reading"
            visible: card.hasTwin && !card.revealed
            anchors.horizontalCenter: parent.horizontalCenter
            text: card.reading
            font: Theme.titleMedium
            bottomPadding: 12
            Accessible.ignored: true
        }
        Label {
            visible: !card.revealed
            anchors.horizontalCenter: parent.horizontalCenter
            text: Tr.quiz.tapToReveal
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
        Column {
            id: answer
            visible: card.revealed
            width: parent.width
            SpokenReading {
                text: card.reading
                font: Theme.titleMedium
                voice { objectName: "quiz-read-aloud-term"; spoken: card.term }
            }
            Gap { visible: card.leech; height: 8 }
            LeechMark {
                visible: card.leech
                size: 20
                anchors.horizontalCenter: parent.horizontalCenter
            }
            Gap { height: 12 }
            Line { text: card.meaning; font: Theme.bodyLarge; color: Theme.accent }
            Gap { visible: card.notes; height: 8 }
            Line {
                visible: card.notes
                text: card.notes
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            Gap { height: 20 }
            MouseArea {     // prevents clicks between the buttons from flipping the card
                visible: card.showWritingPractice || card.examples.length
                enabled: card.examples.length
                width: parent.width
                height: actions.height
                Row {
                    id: actions
                    anchors.horizontalCenter: parent.horizontalCenter
                    spacing: 8
                    readonly property bool pair: card.showWritingPractice && card.examples.length
                    WritingPracticeButton {
                        objectName: "quiz-writing-practice"
                        visible: card.showWritingPractice
                        width: actions.pair ? (column.width - 8) / 2 : Math.max(180, implicitWidth)
                        term: card.term
                        reading: card.reading
                    }
                    QueltaButton {
                        objectName: "quiz-show-examples"
                        visible: card.examples.length
                        width: actions.pair ? (column.width - 8) / 2 : column.width
                        kind: QueltaButton.Outline
                        icon.name: card.examplesOpen ? "chevron-up" : "chevron-down"
                        icon.width: 16
                        text: card.examplesOpen ? Tr.quiz.hideExamples : Tr.quiz.showExamples
                        onClicked: card.examplesOpen = !card.examplesOpen
                        Accessible.name: Tr.quiz.showExamples
                        Accessible.checkable: true
                        Accessible.checked: card.examplesOpen
                    }
                }
            }
            Item {
                width: parent.width
                height: card.examplesOpen ? sentences.height + 16 : 0
                clip: opening.running
                Behavior on height { Moving { id: opening } }
                Column {
                    id: sentences
                    y: 16
                    width: parent.width
                    spacing: 8
                    visible: parent.height
                    Repeater {
                        id: shown
                        // keeps the delegates when the list changes without a difference
                        model: card.examplesOpen ? card.examples.length : 0
                        ExampleRow {
                            example: index < card.examples.length ? card.examples[index] : card.none
                        }
                    }
                }
            }
        }
        Gap { height: 24 }
    }
}
