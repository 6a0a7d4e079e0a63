import Quelta.GameOcr

/// Choice of the wordbook in the overlay.
GameOverlaySheet {
    id: sheet
    required property GameVocabulary vocabulary

    title: Tr.gameOcr.wordbook
    GameBookChoice { vocabulary: sheet.vocabulary; onChosen: id => Nav.pop(id) }
}
