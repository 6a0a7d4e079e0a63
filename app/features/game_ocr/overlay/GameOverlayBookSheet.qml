import Quelta.GameOcr

/// Chooses the wordbook into which a word goes, above the game.
GameOverlaySheet {
    id: sheet
    required property GameVocabulary vocabulary

    title: Tr.gameOcr.wordbook
    GameBookChoice { vocabulary: sheet.vocabulary; onChosen: id => Nav.pop(id) }
}
