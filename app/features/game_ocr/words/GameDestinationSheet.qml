import Quelta.GameOcr

/// Asks whether to add a word to a wordbook as well.
GameOverlaySheet {
    title: Tr.gameOcr.addDestination
    PickerSheetRow {
        objectName: "game-ocr-destination-word"
        text: Tr.gameOcr.addWordOnly
        selected: true
        onClicked: Nav.pop("word")
    }
    PickerSheetRow {
        objectName: "game-ocr-destination-book"
        text: Tr.gameOcr.addToBook
        onClicked: Nav.pop("book")
    }
}
