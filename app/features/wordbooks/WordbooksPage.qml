pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

QueltaPage {
    id: page
    required property WordbooksList model
    readonly property bool subscribed: model.state.segment === WordbookSegment.Subscribed
    readonly property string query: model.state.query
    onQueryChanged: tools.searchText = query

    title: Tr.wordbooks.title
    back: false
    actions: [
        QueltaButton {
            objectName: "wordbooks-idioms-button"
            kind: QueltaButton.Ghost
            icon.name: "quote"
            text: Tr.idiomBrowse.browseTooltip
            onClicked: Nav.push("/wordbooks/idioms")
        },
        RefreshAction { objectName: "wordbooks-refresh-button"; onClicked: page.model.refresh() }
    ]
    tools: [
        SegmentBar {
            tourAnchorId: "wordbooks.segment"
            value: page.model.state.segment
            options: [
                {
                    value: WordbookSegment.Owned, label: Tr.wordbooks.owned,
                    key: "wordbooks-segment-owned"
                },
                {
                    value: WordbookSegment.Subscribed, label: Tr.wordbooks.subscribed,
                    key: "wordbooks-segment-subscribed"
                }
            ]
            onPicked: segment => page.model.setSegment(segment)
        },
        QueltaListToolbar {
            id: tools
            searchKey: "wordbooks-search-input"
            searchHint: Tr.wordbooks.searchPlaceholder
            onSubmitted: text => page.model.search(text)
            onCleared: page.model.search("")
            sortButtonKey: "wordbooks-sort-button"
            sortLabel: Tr.wordbooks.sort.label
            sortValue: page.model.state.sort
            sortOptions: [
                {
                    value: SortOrder.Newest, label: Tr.wordbooks.sort.newest,
                    iconName: "arrow-down-wide-narrow", key: "wordbooks-sort-newest"
                },
                {
                    value: SortOrder.Name, label: Tr.wordbooks.sort.name,
                    iconName: "arrow-down-a-z",
                    key: "wordbooks-sort-name"
                }
            ]
            onSorted: sort => page.model.setSort(sort)
        }
    ]
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "wordbooks-create-button"
            icon.name: "plus"
            text: Tr.wordbooks.create
            onClicked: Nav.push("/wordbooks/create")
        }
        secondary: QueltaButton {
            objectName: "wordbooks-browse-button"
            TourAnchor.identifier: "wordbooks.browse"
            kind: QueltaButton.Outline
            icon.name: "users"
            text: Tr.wordbooks.browseShared
            onClicked: Nav.push("/wordbooks/browse")
        }
    }

    AsyncList {
        list { objectName: "wordbooks-list"; spacing: 12 }
        anchors.fill: parent
        of: page.model
        changesElsewhere: true
        query: page.query
        count: Tr.wordbooks.wordbookCount(list.count)
        rowHeight: 74
        emptyState: QueltaEmptyState {
            readonly property bool none: !page.query && !page.subscribed
            objectName: "wordbooks-empty"
            anchors.fill: parent
            iconName: page.subscribed ? "users" : "library-big"
            title: page.query ? Tr.wordbooks.noResults
                : page.subscribed ? Tr.wordbooks.emptySubscribed
                : Tr.wordbooks.emptyOwned
            message: none ? Tr.wordbooks.emptyOwnedHint : ""
        }
        delegate: WordbookCard {
            required property wordbookResponse row
            objectName: row.id
            width: ListView.view.contentWidth
            text: row.name
            wordCount: row.wordCount
            tags: row.tags
            subscribed: page.subscribed
            onClicked: Nav.push(Routes.wordbookDetail(row.id), row)
        }
    }
}
