import Quelta.Kit
import QtQuick

/// Long list at the end of a sheet, which only creates visible rows. With a `search`, it keeps its
/// height while that hides rows.
ScrollList {
    id: list
    required property QueltaSheet sheet
    property real room: sheet.contentRoom
    property SheetSearch search

    x: -20
    width: parent.width + 40
    height: search?.text
        ? room - y
        : Math.min(topMargin + contentHeight + bottomMargin, room - y)
    topMargin: 4                       // space for the focus ring
    Component.onCompleted: sheet.list = list
    QueltaEmptyState {
        parent: list
        objectName: "sheet-search-empty"
        visible: !!list.search?.text && !list.count
        width: parent.width
        iconName: "search"
        title: list.search?.noResults ?? ""
    }
}
