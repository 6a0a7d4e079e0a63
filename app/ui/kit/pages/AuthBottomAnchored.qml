import Quelta.Kit
import QtQuick

/// Layout of the pages before the sign-in: one narrow column whose `FlexibleSpacer`s share the
/// remaining height. Scrolls if there is none.
Item {
    id: page
    default property alias content: column.data
    property bool topGap: false        // aligns the content with the upper part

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
            width: Math.min(view.width, Theme.forText(528)) - 48
            anchors.horizontalCenter: parent.horizontalCenter
            topPadding: page.filled > page.height ? 24 : 0
            FlexibleSpacer { weight: page.topGap ? 1 : 0; most: 0.225 * page.height }
        }
    }
}
