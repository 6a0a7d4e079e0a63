import QtQuick
import Quelta.Wordbooks

/// Large cover of the wordbook above its words.
Item {
    id: front
    readonly property WordbookImport model: (ListView.view as ListBase).source as WordbookImport
    readonly property sharedWordbookResponse book: model.state.wordbook
    readonly property string description: (book.description ?? "").trim()

    width: ListView.view.contentWidth
    height: card.height + 8 + 24 + below.height

    Rectangle {
        x: 16
        y: card.height - 24
        width: parent.width - 32
        height: 32
        radius: 14
        color: Theme.subtleFill
        border { width: 1; color: Theme.outline }
    }
    Rectangle {
        x: 8
        y: card.height - 28
        width: parent.width - 16
        height: 32
        radius: 15
        color: Theme.subtleFill
        border { width: 1; color: Theme.outline }
    }
    Rectangle {
        id: card
        width: parent.width
        height: summary.height + 44
        radius: 16
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Column {
            id: summary
            x: 24
            y: 22
            width: parent.width - 48
            Paragraph {
                text: front.book.name
                font: Theme.headlineLarge
                Accessible.role: Accessible.Heading
            }
            Gap { height: 6 }
            Flow {
                width: parent.width
                spacing: 12
                Label {
                    text: Tr.wordbooks.wordCount(front.book.wordCount)
                    font: Theme.face(13, 600, 0)
                }
                Label {
                    visible: front.book.ownerNickname
                    text: front.book.ownerNickname
                        ? Tr.wordbooks.ownerImportCount(
                            front.book.importCount, front.book.ownerNickname
                        )
                        : ""
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
            Gap { visible: front.description; height: 14 }
            Paragraph {
                visible: front.description
                width: Math.min(parent.width, 560)
                leading: 1.6
                text: front.description
                font: Theme.bodyLarge
            }
        }
    }
    Item {
        id: below
        y: card.height + 32
        width: parent.width
        height: front.model.status === ViewModel.Ready ? 0 : 10 * (58 + 8)
        visible: height
        SkeletonList {
            visible: front.model.status === ViewModel.Loading
            rows: 10
            rowHeight: 58
            topPadding: 0
            sidePadding: 0
        }
        Paragraph {
            visible: front.model.status === ViewModel.Failed
            text: Tr.wordbooks.importPreviewFailed
            color: Theme.mutedForeground
        }
    }
}
