import QtQuick
import Quelta.GameOcr

/// Words of the current text, or the reason why there are none.
Item {
    id: found
    required property GameOcrScreen model
    required property Item start       // starts the recognition
    readonly property GameVocabulary vocabulary: model.vocabulary
    readonly property bool empty: !vocabulary.state.total
    readonly property bool loading: vocabulary.phase === GamePhase.Loading
    readonly property string sentence: GameMessages.of(model.state.wordsNote)

    Label {
        id: heading
        height: Theme.forText(32)
        verticalAlignment: Text.AlignVCenter
        text: Tr.gameOcr.wordsTitle
        font: Theme.titleSmall
        Accessible.role: Accessible.Heading
    }
    Label {
        id: count
        anchors.right: parent.right
        height: heading.height
        verticalAlignment: Text.AlignVCenter
        text: Tr.gameOcr.wordCount(found.vocabulary.state.total)
        font: Theme.bodySmall
        color: Theme.mutedForeground
        Announcement { text: found.empty || found.loading ? "" : count.text }
    }
    Divider { y: heading.height }
    ScrollArea {
        objectName: "game-ocr-vocabulary-scroll"
        y: heading.height + 1
        width: parent.width + found.x        // scroll bar at the edge of the page
        height: parent.height - y - (note.visible ? note.height : 0)
        contentHeight: words.height
        GameVocabularyList { id: words; width: found.width; vocabulary: found.vocabulary }
    }
    Paragraph {     // below the words, which keep their position
        id: note
        objectName: "game-ocr-words-note"
        anchors.bottom: parent.bottom
        visible: text
        topPadding: 8; bottomPadding: 8
        text: found.empty || found.loading
            ? ""
            : GameMessages.ofWords(found.model.state.wordsNote)
        font: Theme.bodySmall
        color: Theme.mutedForeground
        Announcement { text: note.text }
        Divider { }
    }
    QueltaEmptyState {
        visible: found.empty && parent.height > 320
        y: heading.height + 8; width: parent.width; height: parent.height - y
        iconName: "scan-text"
        title: found.sentence
        GameNextStep { model: found.model; area: found; start: found.start }
    }
    Column {        // the same for narrow windows
        visible: found.empty && parent.height <= 320
        y: heading.height + (parent.height - heading.height - height) / 2; width: parent.width
        spacing: 12
        Paragraph {
            horizontalAlignment: Text.AlignHCenter
            text: found.sentence
            color: Theme.mutedForeground
            Announcement { text: found.sentence }
        }
        GameNextStep {
            anchors.horizontalCenter: parent.horizontalCenter
            model: found.model
            area: found
            start: found.start
        }
    }
    Rectangle {     // covers outdated words during the look-up
        y: heading.height + 1; width: parent.width; height: parent.height - y
        color: Theme.fade(Theme.surface, 0.88)
        visible: busyDelay.elapsed
        BusyDelay { id: busyDelay; busy: found.model.state.isAsked || found.loading }
        QueltaLoading {
            objectName: "game-ocr-lookup-loading"
            anchors.fill: parent
            label: found.model.state.isAsked || found.vocabulary.note === GameNote.AiReading
                ? Tr.gameOcr.aiReading
                : Tr.gameOcr.looking
        }
        PointerBlocker { }
    }
}
