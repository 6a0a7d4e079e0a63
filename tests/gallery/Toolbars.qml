import QtQuick
import Quelta.Gallery

GalleryPage {
    id: page
    readonly property var orders: [
        { value: "newest", label: Tr.words.sortNewest, iconName: "arrow-down-wide-narrow" },
        { value: "alphabetical", label: Tr.words.sortAlphabetical, iconName: "arrow-down-a-z" },
        { value: "proverbs", label: "ことわざ", mark: "諺" }
    ]

    Sample {
        title: "Searching"
        QueltaSearchField { width: 350; hint: Tr.words.searchPlaceholder }
        QueltaSearchField { width: 350; text: "曖昧" }
        QueltaSearchField { width: 350; text: "曖昧"; errorText: Tr.feedbackHistory.searchTooLong }
        QueltaSearchField {
            width: 350
            text: "曖昧"
            errorText: "An error that has much to say about what was typed. ".repeat(4)
        }
    }
    Sample {
        title: "Above a list"
        QueltaListToolbar {
            searchHint: Tr.words.searchPlaceholder
            showReveal: true
            showMeaning: true
            readingLabel: Tr.words.toggleReading
            meaningLabel: Tr.words.toggleMeaning
            onToggleReading: showReading = !showReading
            onToggleMeaning: showMeaning = !showMeaning
            sortOptions: page.orders
            sortValue: "newest"
            sortLabel: Tr.words.sort
            onSorted: value => sortValue = value
        }
        QueltaListToolbar {
            searchHint: Tr.words.searchPlaceholder
            sortOptions: page.orders
            sortValue: "proverbs"
            sortLabel: Tr.words.sort
            onSorted: value => sortValue = value
        }
        QueltaListToolbar {
            searchHint: Tr.words.searchPlaceholder
            showSort: false
            searchText: "木漏れ日"
        }
    }
    Sample {
        title: "Rows"
        ScrollList {
            width: 350
            height: 200
            model: 100
            delegate: NavRow {
                required property int index
                text: "Row " + (index + 1)
                icon.name: "library-big"
            }
        }
    }
    Sample {
        title: "Switches"
        IconToggle { mark: "あ" }
        IconToggle { mark: "あ"; tint: 0.08 }
        IconToggle { mark: "あ"; ringed: true }
        IconToggle { mark: "あ"; enabled: false }
        IconToggle { mark: "意"; on: true }
        IconToggle { mark: "意"; on: true; tint: 0.08 }
        IconToggle { mark: "意"; on: true; ringed: true }
        IconToggle { mark: "意"; on: true; enabled: false }
        IconToggle { icon.name: "eye" }
        IconToggle { icon.name: "eye"; on: true }
    }
    Sample {
        title: "Menu of a sort button, time of day"
        Rectangle {
            width: 350
            height: 200
            color: Theme.surface
            SortMenu {
                anchors.fill: parent
                button: { page.height; return parent.mapToItem(null, 300, 4, 34, 34) }
                options: page.orders
                selected: 1
            }
        }
        Rectangle {
            width: 350
            height: 420
            color: Theme.surface
            TimePickerDialog {
                focus: true
                anchors.fill: parent
                title: Tr.settings.quiz.dayStart
                hour: 7
                minute: 5
            }
        }
    }
}
