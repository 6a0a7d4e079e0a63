import Quelta.GameOcr

/// Chooses the wordbook into which a word goes.
QueltaSheet {
    id: sheet
    required property GameVocabulary vocabulary

    title: Tr.gameOcr.wordbook
    onRejected: Nav.pop()
    GameBookChoice { vocabulary: sheet.vocabulary; onChosen: id => Nav.pop(id) }
}
