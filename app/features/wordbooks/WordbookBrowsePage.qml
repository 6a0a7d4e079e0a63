pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

QueltaPage {
    id: page
    required property WordbookBrowse model

    title: Tr.wordbooks.findShared
    actions: RefreshAction { objectName: "browse-refresh-button"; onClicked: page.model.refresh() }
    tools: [
        SegmentBar {
            tourAnchorId: "wordbook-browse.scope"
            value: page.model.state.scope
            options: [
                {
                    value: WordbookBrowseScope.User, label: Tr.wordbooks.tabUserWordbooks,
                    key: "wordbook-browse-scope-user"
                },
                {
                    value: WordbookBrowseScope.System, label: Tr.wordbooks.tabDefaultWordbooks,
                    key: "wordbook-browse-scope-system"
                }
            ]
            onPicked: scope => page.model.setScope(scope)
        },
        QueltaListToolbar {
            searchKey: "wordbook-browse-search-input"
            searchHint: Tr.wordbooks.searchPlaceholder
            onSubmitted: text => page.model.search(text)
            onCleared: page.model.search("")
            showSort: page.model.state.scope === WordbookBrowseScope.User
            sortButtonKey: "wordbook-browse-sort-button"
            sortLabel: Tr.wordbooks.sort.label
            sortValue: page.model.state.sort
            sortOptions: [
                {
                    value: SortOrder.ImportCount, label: Tr.wordbooks.sort.importCount,
                    iconName: "download", key: "wordbook-browse-sort-importCount"
                },
                {
                    value: SortOrder.Newest, label: Tr.wordbooks.sort.newest,
                    iconName: "arrow-down-wide-narrow", key: "wordbook-browse-sort-newest"
                },
                {
                    value: SortOrder.Name, label: Tr.wordbooks.sort.name,
                    iconName: "arrow-down-a-z",
                    key: "wordbook-browse-sort-name"
                }
            ]
            onSorted: sort => page.model.setSort(sort)
        }
    ]

    AsyncList {
        list { objectName: "wordbook-browse-list"; spacing: 12 }
        anchors.fill: parent
        of: page.model
        changesElsewhere: true
        query: page.model.state.query
        count: Tr.wordbooks.wordbookCount(list.count)
        rowHeight: 74
        emptyState: QueltaEmptyState {
            objectName: "wordbook-browse-empty"
            anchors.fill: parent
            iconName: "users"
            title: page.model.state.query ? Tr.wordbooks.noResults : Tr.wordbooks.noSharedWordbooks
        }
        delegate: WordbookCard {
            required property sharedWordbookResponse row
            required property int index
            objectName: row.id
            TourAnchor.identifier: index ? "" : "wordbook-browse.card"
            width: ListView.view.contentWidth
            text: row.name
            wordCount: row.wordCount
            tags: row.tags
            ownerNickname: row.ownerNickname ?? ""
            importCount: row.importCount
            subscribed: Array.from(page.model.state.subscribed).includes(row.id)
            onClicked: page.model.open(row)
        }
    }
}
