pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Quelta.Words.Search

/// Search results. The last visible one is cut off, to indicate that there are more.
CardFrame {
    id: box
    required property DictionarySearch search
    property alias count: list.count
    readonly property bool searching: search.state.searching
    onSearchingChanged: {
        if (searching) return
        list.forceLayout()
        follower.startOver()
    }

    width: parent ? parent.width : 320
    height: Math.min(288, list.contentHeight + 2)
    ListBase {
        id: list
        anchors { fill: parent; margins: 1 }
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: false
        model: box.search.matches
        T.ScrollBar.vertical: QueltaScrollBar { topPadding: 12; bottomPadding: 12 }
        Keys.onPressed: event => follower.turn(event)
        FocusFollower { id: follower; view: list; rows: list.rowFocus }
        delegate: DictionaryResultRow {
            required property dictionaryMatch row
            required property int index
            objectName: "word-search-result-" + index
            width: list.width
            match: row
            last: index === list.count - 1
            onSelected: box.search.select(row)
            onReported: Reports.reportEntry(row.entry.dictionaryEntryId, ["meaning", "reading"])
        }
    }
}
