pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

QueltaPage {
    id: page
    required property WordbookAddWords model
    readonly property int count: model.state.selected.length

    title: Tr.wordbooks.addWords
    LeaveConfirmation { when: page.count; saving: page.model.busy }
    tools: [
        QueltaListToolbar {
            searchKey: "wordbook-add-words-search"
            searchHint: Tr.words.searchPlaceholder
            showSort: false
            onSubmitted: text => page.model.search(text)
            onCleared: page.model.search("")
        },
        Paragraph {
            width: parent.width
            topPadding: 12
            text: page.model.state.query
                ? Tr.wordbooks.notOffered
                : Tr.wordbooks.selectWords
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
    ]
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "wordbook-add-words-confirm-button"
            text: page.model.busy ? Tr.common.saving : Tr.wordbooks.addNWords(page.count)
            enabled: page.count && !page.model.busy
            onClicked: page.model.submit()
        }
    }

    AsyncList {
        list.objectName: "wordbook-add-words-list"
        anchors.fill: parent
        of: page.model
        query: page.model.state.query
        rowHeight: 53
        emptyState: QueltaEmptyState {
            objectName: "wordbook-add-words-empty"
            anchors.fill: parent
            iconName: "book-a"
            title: page.model.state.query ? Tr.words.noWords : Tr.wordbooks.noneToAdd
            QueltaButton {
                objectName: "wordbook-add-words-create"
                visible: !page.model.state.query
                icon.name: "plus"
                text: Tr.words.addWord
                onClicked: Nav.push("/words/create", [page.model.wordbookId])
            }
        }
        delegate: WordSelectRow {
            required property wordResponse row
            objectName: "wordbook-add-words-item-" + row.id
            width: ListView.view.contentWidth
            enabled: !page.model.busy
            word: row
            selected: Array.from(page.model.state.selected).includes(row.id)
            onClicked: page.model.toggle(row.id)
        }
    }
}
