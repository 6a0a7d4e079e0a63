import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Search among the rows of a sheet, if there are many. These are at hand, so it searches while
/// typing.
QueltaSearchField {
    required property int count        // of all rows
    required property string noResults // what the list says if no row matches

    visible: count > 8
    hasButton: false
    fieldKey: "sheet-search"
    hint: Tr.common.search
}
