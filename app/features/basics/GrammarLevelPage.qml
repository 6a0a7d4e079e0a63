pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

QueltaPage {
    id: page
    required property GrammarLevel model

    title: Tr.basics.grammarLevel(model.state.level)
    actions: BasicsHomeAction { }
    tools: QueltaListToolbar {
        TourAnchor.identifier: "grammar.search"
        searchKey: "grammar-level-search"
        searchHint: Tr.basics.grammarSearchHint
        showSort: false
        onSubmitted: text => page.model.search(text)
        onCleared: page.model.search("")
    }
    AsyncList {
        list.objectName: "grammar-list"
        anchors.fill: parent
        of: page.model
        rowHeight: 72
        emptyState: QueltaEmptyState {
            objectName: "grammar-level-empty"
            anchors.fill: parent
            iconName: "search"
            title: Tr.basics.grammarEmpty
        }
        delegate: CardRow {
            id: card
            required property grammarListItemResponse row
            width: ListView.view.contentWidth
            objectName: "grammar-item-" + row.id
            text: row.title
            Accessible.description: row.shortExplanation
            chevron: false
            onClicked: Nav.push(Routes.basicsGrammarPoint(page.model.state.level, row.id))
            Column {
                width: parent.width
                spacing: 4
                Paragraph { text: card.row.title; font: Theme.titleMedium }
                Paragraph {
                    visible: text
                    maximumLineCount: 2
                    elide: Text.ElideRight
                    leading: 1.4
                    text: card.row.shortExplanation
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
        }
    }
}
