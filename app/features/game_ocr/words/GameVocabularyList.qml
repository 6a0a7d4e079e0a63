pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// Words of a text, in two columns if there is space.
Column {
    id: list
    required property GameVocabulary vocabulary
    property bool overlay: false
    readonly property bool loading: vocabulary.phase === GamePhase.Loading
    readonly property int columns: width >= Theme.forText(560) ? 2 : 1

    width: parent ? parent.width : implicitWidth
    GameWordKeeper { id: keeper; vocabulary: list.vocabulary; overlay: list.overlay }
    Flow {
        width: parent.width
        Repeater {
            id: words
            model: list.vocabulary.words
            onItemAdded: (_, added) => StalePressFilter.contentReplaced(added)
            Item {
                id: place
                required property gameWordPlace row
                required property int index
                readonly property bool first: index % list.columns === 0
                readonly property string shown: row.word.id
                // words move while the game is still typing their line
                onShownChanged: StalePressFilter.contentReplaced(place)
                width: Math.floor(list.width / list.columns)
                height: cell.height
                GameWordRow {
                    id: cell
                    x: place.first ? 0 : 12
                    width: parent.width - (list.columns > 1 ? 12 : 0)
                    word: place.row.word
                    standing: place.row.state
                    overlay: list.overlay
                    last: place.index >= words.count - (words.count % list.columns || list.columns)
                    onAdd: list.overlay
                        ? keeper.askWhere(word)
                        : list.vocabulary.act("add", word.id)
                    onAddToBook: keeper.askBook(word)
                }
            }
        }
    }
    Item {
        visible: !list.loading
            && list.vocabulary.incomplete
            && (list.overlay || list.vocabulary.state.total)
        width: parent.width
        height: Theme.forText(60)
        QueltaButton {
            objectName: "game-ocr-lookup-retry"
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            kind: QueltaButton.Chip
            enabled: list.vocabulary.state.sourceText
            text: Tr.gameOcr.retryWords
            icon { name: "refresh-cw"; width: 16 }
            onClicked: list.vocabulary.act("retry")
        }
    }
}
