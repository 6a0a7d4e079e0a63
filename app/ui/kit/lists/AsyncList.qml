import Quelta.Kit
import QtQuick
import Quelta.Texts

/// List of a view model, with skeleton, failure and empty state.
AsyncView {
    id: view
    property alias delegate: list.delegate
    property alias header: list.header
    property alias list: list
    property real rowHeight: 80        // row height of the skeleton
    property string query              // of a search, whose results screen readers count
    property string count: Tr.wordbooks.wordCount(list.count)

    empty: (of as ListViewModel)?.empty ?? false
    skeleton: SkeletonList {
        rowHeight: view.rowHeight
        rows: 15
        spacing: Math.max(8, list.spacing)
    }
    Announcement {
        text: view.query && !list.beingReplaced && !list.source?.appending
            ? view.count
            : ""
    }
    ScrollList { id: list; anchors.fill: parent; source: view.of as ListViewModel; focus: true }
    // nobody means the old rows, which are about to be replaced
    PointerBlocker { visible: list.beingReplaced; endsTyping: false }
}
