pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Idioms

QueltaPage {
    id: page
    required property IdiomBrowse model
    readonly property var kinds: [
        {
            value: IdiomKind.All, label: Tr.idiomBrowse.all, iconName: "library-big",
            key: "idiom-kind-all"
        },
        {
            value: IdiomKind.Kanyouku, type: "kanyouku", label: Tr.idiomBrowse.kanyouku,
            iconName: "book-open",
            key: "idiom-kind-kanyouku"
        },
        {
            value: IdiomKind.Kotowaza, type: "kotowaza", label: Tr.idiomBrowse.kotowaza,
            iconName: "quote",
            key: "idiom-kind-kotowaza"
        },
        {
            value: IdiomKind.Yojijukugo, type: "yojijukugo", label: Tr.idiomBrowse.yojijukugo,
            mark: "四",
            key: "idiom-kind-yojijukugo"
        }
    ]
    function kindOf(idiom: idiomResponse): var {
        const type = idiom.type
        return kinds.find(kind => kind.type === type)
    }

    title: Tr.idiomBrowse.title
    tools: QueltaListToolbar {
        TourAnchor.identifier: "idioms.toolbar"
        searchKey: "idiom-browse-search"
        searchHint: Tr.idiomBrowse.searchHint
        onSubmitted: text => page.model.search(text)
        onCleared: page.model.search("")
        // restores the previous search
        Component.onCompleted: searchText = page.model.state.query
        sortButtonKey: "idiom-browse-kind-button"
        sortLabel: Tr.idiomBrowse.kindFilter
        sortValue: page.model.state.kind
        sortOptions: page.kinds
        onSorted: kind => page.model.setKind(kind)
    }
    AsyncList {
        list.objectName: "idiom-list"
        anchors.fill: parent
        of: page.model
        rowHeight: 52
        emptyState: QueltaEmptyState {
            objectName: "idiom-browse-empty"
            anchors.fill: parent
            iconName: "quote"
            title: Tr.idiomBrowse.empty
        }
        delegate: WordExampleCard {
            required property idiomResponse row
            required property int index
            readonly property var kind: page.kindOf(row)
            TourAnchor.identifier: index ? "" : "idioms.card"
            width: ListView.view.contentWidth
            text: row.term
            reading: row.reading
            meaning: row.meaning
            mark: kind?.mark ?? ""
            markIcon: kind?.iconName ?? "book-open"
            linked: row.linkedTerms
        }
    }
}
