import Quelta.Kit
import QtQuick

/// Toolbar of a list: search, visibility of readings and meanings, and sorting.
Item {
    id: bar
    property alias searchText: search.text
    property alias searchHint: search.hint
    property alias searchKey: search.fieldKey
    signal submitted(string text)
    signal cleared()

    property bool showReveal: false
    property bool showReading: false
    property bool showMeaning: false
    property alias readingLabel: reading.text
    property alias meaningLabel: meaning.text
    property string revealAnchorId
    signal toggleReading()
    signal toggleMeaning()

    property bool showSort: true
    property alias sortOptions: sort.options
    property alias sortValue: sort.value
    property alias sortLabel: sort.text
    property alias sortButtonKey: sort.objectName
    property string sortAnchorId
    signal sorted(var value)

    width: parent ? parent.width : 480
    implicitHeight: search.height

    QueltaSearchField {
        id: search
        width: tools.x - (bar.showReveal ? 8 : bar.showSort ? 4 : 0)
        minimumHeight: 34
        onSubmitted: text => bar.submitted(text)
        onCleared: bar.cleared()
    }
    Row {
        id: tools
        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        spacing: 4
        Row {
            visible: bar.showReveal
            spacing: 4
            TourAnchor.identifier: bar.revealAnchorId
            IconToggle {
                id: reading
                mark: "あ"
                on: bar.showReading
                onClicked: bar.toggleReading()
            }
            IconToggle {
                id: meaning
                mark: "意"
                on: bar.showMeaning
                onClicked: bar.toggleMeaning()
            }
        }
        SortTrigger {
            id: sort
            visible: bar.showSort
            TourAnchor.identifier: bar.sortAnchorId
            onPicked: value => bar.sorted(value)
        }
    }
}
