pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Skeleton of a list.
Skeleton {
    id: list
    property int rows: 6
    property real rowHeight: 80
    property real topPadding: 8
    property real sidePadding: 20
    property real spacing: 8

    anchors.fill: parent
    clip: true
    Column {
        x: Math.round((list.width - width) / 2)
        y: list.topPadding
        width: Math.min(list.width, Theme.measure) - 2 * list.sidePadding
        spacing: list.spacing
        Repeater { model: list.rows; SkeletonBone { height: list.rowHeight; radius: 12 } }
    }
}
