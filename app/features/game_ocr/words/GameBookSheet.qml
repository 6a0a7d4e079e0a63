import Quelta.GameOcr

/// Choice of the wordbook for a word.
QueltaSheet {
    id: sheet
    required property GameVocabulary vocabulary

    title: Tr.gameOcr.wordbook
    onRejected: Nav.pop()
    GameBookChoice { vocabulary: sheet.vocabulary; onChosen: id => Nav.pop(id) }
}
