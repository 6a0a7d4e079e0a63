pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// List of conversations in a sheet, which closes with the key of the selected one. There may be
/// thousands.
SheetList {
    id: list
    property string current            // key of the open conversation
    property bool renamable: false
    signal renaming(string key)
    /// Begins at this row, so that the learner goes on where they were.
    function enter(place: int) {
        list.forceLayout()
        list.positionViewAtIndex(place, ListView.Center)
        list.itemAtIndex(place)?.forceActiveFocus()
    }

    delegate: ConversationRow {
        required property chatSessionMeta row
        width: ListView.view.contentWidth
        conversation: row
        current: row.key === list.current
        renamable: list.renamable
        onClicked: Nav.pop(row.key)
        onRenaming: list.renaming(row.key)
    }
}
