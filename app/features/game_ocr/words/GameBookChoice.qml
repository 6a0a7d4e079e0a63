pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// Choice of a wordbook.
Column {
    id: choice
    required property GameVocabulary vocabulary
    readonly property bool cleared: vocabulary.phase === GamePhase.Idle
        && vocabulary.note === GameNote.Ready
    property bool over: false          // the word was replaced by that of a newer text
    onClearedChanged: over = over || cleared
    readonly property int standing: vocabulary.bookPhase
    signal chosen(string id)

    width: parent ? parent.width : implicitWidth
    spacing: 8
    QueltaLoading {
        visible: !choice.over && choice.standing === GamePhase.Loading && !books.count
        width: parent.width
        height: 120
        label: Tr.gameOcr.loadingBooks
    }
    Repeater {
        id: books
        model: choice.over ? [] : choice.vocabulary.state.books
        PickerSheetRow {
            required property gameVocabularyBook modelData
            objectName: "game-ocr-wordbook-option-" + modelData.id
            text: modelData.name
            onClicked: choice.chosen(modelData.id)
        }
    }
    Paragraph {
        visible: text
        leading: 1.5
        text: choice.over ? Tr.gameOcr.selectionChanged
            : choice.standing === GamePhase.SignedOut ? Tr.gameOcr.loginRequired
            : choice.standing === GamePhase.Error ? Tr.gameOcr.booksFailed
            : choice.standing === GamePhase.Empty ? Tr.gameOcr.emptyBooks
            : ""
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    QueltaButton {
        visible: !choice.over
            && (choice.standing === GamePhase.Error || choice.standing === GamePhase.Empty)
        objectName: "game-ocr-books-retry"
        kind: QueltaButton.Chip
        text: Tr.gameOcr.retryBooks
        icon { name: "refresh-cw"; width: 16 }
        onClicked: choice.vocabulary.act("reloadBooks")
    }
}
