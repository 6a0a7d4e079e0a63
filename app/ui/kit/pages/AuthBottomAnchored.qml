import Quelta.Kit
import QtQuick

/// The page of everybody who isn't signed in: one narrow column. The `FlexibleSpacer`s in it share
/// the height that is left over, and it scrolls only when there is none.
Item {
    id: page
    default property alias content: column.data
    property bool topGap: false        // holds the content in the upper part

    readonly property var items: Array.from(column.children)
    readonly property var springs: items.filter(item => item instanceof FlexibleSpacer)
    readonly property real filled: items.reduce(
        (sum, item) => sum + (item instanceof FlexibleSpacer ? 0 : item.height), 0
    )
    readonly property real share: Math.max(0, height - filled) / springs.reduce(
        (sum, spring) => sum + spring.weight, 0
    )
    onShareChanged: stretch()
    onSpringsChanged: stretch()
    function stretch() { for (const spring of springs) spring.share = share }

    ScrollArea {
        id: view
        anchors.fill: parent
        contentHeight: Math.max(height, column.height)
        Column {
            id: column
            width: Math.min(view.width, 528) - 48
            anchors.horizontalCenter: parent.horizontalCenter
            topPadding: page.filled > page.height ? 24 : 0
            FlexibleSpacer { weight: page.topGap ? 1 : 0; most: 0.225 * page.height }
        }
    }
}
