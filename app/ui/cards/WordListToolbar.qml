import QtQuick
import Quelta.Cards

/// Searches and sorts a list of words, and shows their readings and meanings.
QueltaListToolbar {
    required property WordListViewModel model
    required property string keyPrefix
    readonly property string query: model.options.query
    onQueryChanged: searchText = query

    searchKey: keyPrefix + "-search-input"
    searchHint: Tr.words.searchPlaceholder
    onSubmitted: text => model.search(text)
    onCleared: model.search("")
    showReveal: true
    showReading: model.options.showReading
    showMeaning: model.options.showMeaning
    readingLabel: Tr.words.toggleReading
    meaningLabel: Tr.words.toggleMeaning
    onToggleReading: model.toggleReading()
    onToggleMeaning: model.toggleMeaning()
    sortButtonKey: keyPrefix + "-sort-button"
    sortLabel: Tr.words.sort
    sortValue: model.options.sort
    sortOptions: [
        {
            value: WordSort.Newest, label: Tr.words.sortNewest,
            iconName: "arrow-down-wide-narrow", key: keyPrefix + "-sort-opt-newest"
        },
        {
            value: WordSort.Alphabetical, label: Tr.words.sortAlphabetical,
            iconName: "arrow-down-a-z", key: keyPrefix + "-sort-opt-alphabetical"
        }
    ]
    onSorted: sort => model.setSort(sort)
}
