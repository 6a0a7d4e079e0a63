import Quelta.GameOcr

/// Asks whether a word goes into a wordbook too.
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
