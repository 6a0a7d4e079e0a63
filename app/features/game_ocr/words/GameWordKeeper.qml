import QtQuick
import Quelta.GameOcr

/// Asks where to save a word, and saves it even if the game shows the next text meanwhile.
Item {
    id: keeper
    required property GameVocabulary vocabulary
    property bool overlay: false
    property gameVocabularyRow word
    readonly property string label: word.reading && word.reading !== word.term
        ? word.term + " (" + word.reading + ")"
        : word.term

    function askWhere(word: gameVocabularyRow) {
        if (where.asking || book.asking) return
        keeper.word = word
        where.open("GameOcr/GameDestinationSheet", { description: label })
    }
    function askBook(word: gameVocabularyRow) {
        if (where.asking || book.asking) return
        keeper.word = word
        vocabulary.act("reloadBooks")
        book.open(overlay ? "GameOcr/GameOverlayBookSheet" : "GameOcr/GameBookSheet", {
            description: label,
            vocabulary
        })
    }
    SheetOpener {
        id: where
        onAnswered: destination => destination === GameDestinationSheet.Wordbook
            ? keeper.askBook(keeper.word)
            : keeper.vocabulary.act("add", keeper.word.id)
    }
    SheetOpener { id: book; onAnswered: id => keeper.vocabulary.act("add", keeper.word.id, id) }
}
