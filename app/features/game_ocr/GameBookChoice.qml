pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// The learner's wordbooks, to choose one.
Column {
    id: choice
    required property GameVocabulary vocabulary
    readonly property bool cleared: vocabulary.state.phase === "idle"
        && vocabulary.state.code === "ready"
    property bool over: false          // the word isn't there any more, whatever comes next
    onClearedChanged: over = over || cleared
    readonly property string standing: over ? "over" : vocabulary.state.bookStatus
    signal chosen(string id)

    width: parent ? parent.width : implicitWidth
    spacing: 8
    QueltaLoading {
        visible: choice.standing === "loading" && !books.count
        width: parent.width
        height: 120
        label: Tr.gameOcr.loadingBooks
    }
    Repeater {
        id: books
        model: choice.over ? [] : choice.vocabulary.state.books
        PickerSheetRow {
            required property var modelData
            objectName: "game-ocr-wordbook-option-" + modelData.id
            text: modelData.name
            onClicked: choice.chosen(modelData.id)
        }
    }
    Paragraph {
        visible: text
        leading: 1.5
        text: (
            {
                over: Tr.gameOcr.selectionChanged, signedOut: Tr.gameOcr.loginRequired,
                error: Tr.gameOcr.booksFailed, empty: Tr.gameOcr.emptyBooks
            }
        )[choice.standing]
            ?? ""
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    QueltaButton {
        visible: choice.standing === "error" || choice.standing === "empty"
        objectName: "game-ocr-books-retry"
        kind: QueltaButton.Chip
        text: Tr.gameOcr.retryBooks
        icon { name: "refresh-cw"; width: 16 }
        onClicked: choice.vocabulary.act("reloadBooks")
    }
}
