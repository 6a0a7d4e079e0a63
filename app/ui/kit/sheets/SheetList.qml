import Quelta.Kit
import QtQuick

/// Long list at the end of a sheet, which only creates visible rows.
ScrollList {
    required property real room        // `contentRoom` of the sheet

    x: -20
    width: parent.width + 40
    height: Math.min(topMargin + contentHeight + bottomMargin, room - y)
    topMargin: 4                       // space for the focus ring
}
