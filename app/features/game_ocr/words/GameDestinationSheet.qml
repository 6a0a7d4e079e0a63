import Quelta.GameOcr

/// Asks whether to add a word to a wordbook as well.
GameOverlaySheet {
    enum Destination { WordsOnly, Wordbook }
    title: Tr.gameOcr.addDestination
    PickerSheetRow {
        objectName: "game-ocr-destination-word"
        text: Tr.gameOcr.addWordOnly
        selected: true
        onClicked: Nav.pop(GameDestinationSheet.WordsOnly)
    }
    PickerSheetRow {
        objectName: "game-ocr-destination-book"
        text: Tr.gameOcr.addToBook
        singleSelect: true
        onClicked: Nav.pop(GameDestinationSheet.Wordbook)
    }
}
