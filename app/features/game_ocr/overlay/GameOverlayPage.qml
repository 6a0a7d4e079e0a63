import QtQuick
import Quelta.GameOcr

/// Page of the overlay with the words of the game.
Item {
    id: page
    required property GameOverlayScreen model
    readonly property GameOcrController scan: model.scan
    readonly property GameVocabulary vocabulary: model.vocabulary
    readonly property bool live: scan.state.running

    Item {
        id: head
        width: parent.width; height: Theme.forText(44)
        DragHandler {       // relative to the window, which it moves
            target: null
            onTranslationChanged: {
                if (!active) return
                page.Window.window.x += translation.x
                page.Window.window.y += translation.y
            }
        }
        Row {
            x: 16; height: parent.height
            spacing: 8
            ReadingSign { visible: page.live; anchors.verticalCenter: parent.verticalCenter }
            Label {
                id: title
                anchors.verticalCenter: parent.verticalCenter
                text: Tr.gameOcr.title
                font: Theme.face(14, 600, 0)
                Accessible.role: Accessible.Heading
            }
            Label {
                anchors.verticalCenter: parent.verticalCenter
                width: Math.min(implicitWidth, head.width - title.width - title.x - 80)
                elide: Text.ElideRight
                text: Tr.gameOcr.overlayHint; font: Theme.labelLarge; color: Theme.mutedForeground
            }
        }
        QueltaButton {
            objectName: "game-overlay-close-hide"
            kind: QueltaButton.GhostCompact
            anchors { right: parent.right; rightMargin: 9; verticalCenter: parent.verticalCenter }
            text: Tr.gameOcr.hideOverlay
            icon.name: "x"
            onClicked: page.scan.showOverlay(false)
        }
    }
    Divider { y: head.height }
    ScrollArea {
        id: area
        y: head.height + 1; width: parent.width; height: foot.y - y
        contentHeight: column.height
        // Compensates for the height of the translation, so that the words keep their position.
        property real before: 0
        readonly property real wordsBegin: words.y
        onWordsBeginChanged: {
            if (contentY > 0) contentY = Math.max(0, contentY + wordsBegin - before)
            before = wordsBegin
        }

        Column {
            id: column
            x: 16; width: parent.width - 32
            Pressable {
                id: source
                property bool open: false
                objectName: "game-overlay-source-toggle"
                width: parent.width; height: Theme.forText(30)
                text: Tr.gameOcr.ocrText
                onClicked: open = !open
                contentItem: Item {
                    Icon {
                        anchors.verticalCenter: parent.verticalCenter
                        name: source.open ? "chevron-down" : "chevron-right"
                        size: 16
                        color: Theme.mutedForeground
                    }
                    Label {
                        x: 22
                        anchors.verticalCenter: parent.verticalCenter
                        text: source.text
                        font: Theme.bodySmall
                        color: Theme.mutedForeground
                    }
                }
            }
            GameText {
                objectName: "game-overlay-text-select"
                visible: source.open
                latest: page.vocabulary.state.sourceText || page.scan.state.text
            }
            GameTranslationView { vocabulary: page.vocabulary; titled: true }
            Item {
                id: words
                width: parent.width; height: Theme.forText(27)
                Label {
                    anchors.verticalCenter: parent.verticalCenter
                    text: Tr.gameOcr.wordsTitle
                    font: Theme.face(14, 600, 0)
                    Accessible.role: Accessible.Heading
                }
                Label {
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    text: Tr.gameOcr.wordCount(page.vocabulary.state.total)
                    font: Theme.labelLarge
                    color: Theme.mutedForeground
                }
            }
            GameVocabularyList { vocabulary: page.vocabulary; overlay: true }
        }
    }
    Item {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width; height: Theme.forText(52)
        Divider { }
        Label {
            id: note
            x: 16; width: toggle.x - x - 16
            anchors.verticalCenter: parent.verticalCenter
            wrapMode: Text.Wrap; maximumLineCount: 2; elide: Text.ElideRight
            text: GameMessages.isNews(page.scan.state.note)
                && page.scan.state.note !== GameNote.Busy
                ? GameMessages.of(page.scan.state.note)
                : GameMessages.ofWords(page.vocabulary.note)
            font: Theme.labelLarge; color: Theme.mutedForeground
            Announcement { text: note.text }
        }
        QueltaButton {
            id: toggle
            objectName: "game-overlay-scan-toggle"
            kind: QueltaButton.Chip
            anchors { right: parent.right; rightMargin: 16; verticalCenter: parent.verticalCenter }
            selected: !page.live
            enabled: !page.scan.busy
            text: page.live ? Tr.gameOcr.stop : Tr.gameOcr.start
            icon { name: page.live ? "square" : "play"; width: 14 }
            onClicked: page.live ? page.scan.stop() : page.scan.start()
        }
    }
}
