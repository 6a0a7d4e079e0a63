pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Cards

/// A cloze sentence with its choices below. A long sentence scrolls while the choices stay visible.
/// Space for the answer is reserved, so that nothing moves.
Item {
    id: card
    property string masked              // "____" marks the gap
    property string word                // the word for the gap
    property string translation         // of the sentence, or of the word for the gap
    property var choices: []            // each with a term, and optionally reading and meaning
    property string answer
    property string picked
    property bool revealed: false
    property bool plain: false          // inside a list, with its implicit height
    property string keyPrefix: "quiz-example-choice"
    default property alias explanation: explanation.data
    property alias footer: tiles.data   // below the choices
    readonly property Item ground: base
    readonly property alias scrolled: upper
    signal chosen(string term)

    /// Selects a choice with the number keys.
    function press(event: var): void {
        const place = visible && !revealed ? NumberKeys.chosen(event, card.choices.length) : 0
        if (place) chosen(card.choices[place - 1].term)
    }

    Keys.onPressed: event => upper.turn(event)

    readonly property bool tight: !plain && height < 500 * Math.max(1, Appearance.textScale)
    // in a low window or with large text, the choices stand side by side to leave space for the
    // sentence
    readonly property bool beside: !plain && Theme.isLow(height)
    readonly property real measure: beside ? Theme.measure : Theme.forText(520)
    readonly property real margin: plain ? 0 : tight ? 4 : 16       // below the question
    readonly property real head: beside ? 12 : 24
    readonly property real room: beside ? 16 : 32                   // below the choices
    implicitHeight: question.height + 20 + tiles.height

    CardGround {
        id: base
        visible: !card.plain
        anchors.fill: parent
        text: (Tr.quiz.fillTheBlank + ": " + card.masked + "\n" + card.translation).trim()
        KeyNavigation.down: card.revealed ? null : tiles.at(0)
    }
    ScrollArea {
        id: upper
        width: parent.width
        height: card.plain ? question.height : lower.y - 8
        corner: card.plain ? 0 : 16
        contentHeight: Math.max(height, question.y + question.height + card.margin)
        Column {
            id: question
            readonly property real spare: upper.height - height
            x: Math.round((parent.width - width) / 2)
            y: card.plain
                ? 0
                : Math.max(
                    card.head,
                    Math.round(Math.min(spare * (explanation.height ? 0.7 : 0.5), spare - 24))
                )
            width: card.plain ? parent.width : Math.min(parent.width - 72, card.measure)
            Paragraph {
                visible: card.plain || card.height >= 150 * Appearance.textScale
                horizontalAlignment: Text.AlignHCenter
                text: Tr.quiz.fillTheBlank
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            Gap { height: card.tight ? 4 : 16 }
            FontMetrics { id: measure; font: Theme.titleLarge }
            MaskedSentence {
                id: sentence
                text: card.masked
                word: card.revealed ? card.word : ""
                room: Math.ceil(
                    Math.max(
                        3.2 * measure.font.pixelSize,   // also measures again with another font
                        measure.advanceWidth(card.word),
                        ...card.choices.map(choice => measure.advanceWidth(choice.term))
                    )
                )
            }
            Paragraph {
                visible: text
                topPadding: card.tight ? 4 : 12
                horizontalAlignment: Text.AlignHCenter
                leading: 1.4
                text: card.translation
                font: Theme.bodyLarge
                color: Theme.accent
            }
            Item {
                width: parent.width
                height: explanation.height
                Column { id: explanation; width: parent.width; visible: card.revealed }
            }
        }
    }
    ScrollArea {
        id: lower
        x: Math.round((parent.width - width) / 2)
        y: card.plain ? question.height + 20 : card.height - card.room - height
        width: question.width
        // leaves space for the sentence, unless that is long
        readonly property real free: card.height - card.head - sentence.y - sentence.height - 8
        height: card.plain
            ? tiles.height
            : Math.min(tiles.height, Math.round(Math.max(free, card.height * 0.4)) - card.room)
        contentHeight: tiles.height
        Flow {
            id: tiles
            width: parent.width
            spacing: 12
            readonly property int columns: card.plain ? 2 : card.beside ? card.choices.length : 1
            // equal heights, so that the size doesn't reveal the answer
            readonly property real tallest: Math.max(
                0,
                ...Array.from(
                    { length: choices.count },
                    (nothing, index) => choices.itemAt(index)?.implicitHeight ?? 0
                )
            )
            // re-evaluated when the tiles were created
            function at(index: int): Item {
                return index < choices.count ? choices.itemAt(index)?.ground ?? null : null
            }
            Repeater {
                id: choices
                model: card.choices.length          // reuses the tiles for the next card
                ExampleChoiceTile {
                    readonly property var choice: card.choices[index] ?? { term: "" }
                    width: Math.floor((tiles.width + tiles.spacing) / tiles.columns) - tiles.spacing
                    height: tiles.tallest
                    shown: Math.min(height, lower.height)
                    term: choice.term
                    reading: choice.reading ?? ""
                    meaning: choice.meaning ?? ""
                    revealed: card.revealed
                    answer: term === card.answer
                    picked: term === card.picked
                    tight: card.tight
                    keyPrefix: card.keyPrefix
                    above: index ? tiles.at(index - 1) : card.ground
                    below: tiles.at(index + 1)
                    onChosen: card.chosen(term)
                }
            }
        }
    }
}
