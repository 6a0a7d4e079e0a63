pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// List of conversations in a sheet, which closes with the key of the selected one. There may be
/// thousands.
ScrollList {
    id: list
    required property real room        // `contentRoom` of the sheet
    property string current            // key of the open conversation
    property bool renamable: false
    signal renaming(string key)

    x: -20
    width: parent.width + 40
    height: Math.min(topMargin + count * 68 - spacing + bottomMargin, room - y)
    topMargin: 4                       // space for the focus ring
    delegate: SessionRow {
        required property chatSessionMeta row
        width: ListView.view.contentWidth
        session: row
        current: row.key === list.current
        renamable: list.renamable
        onClicked: Nav.pop(row.key)
        onRenaming: list.renaming(row.key)
    }
}
