import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// The centred column of a page. It scrolls when it is taller than its room, and then whoever moves on by keyboard sees where.
Flickable {
    id: view
    property real measure: 760      // together with the margins
    property real margin: 20
    property alias spacing: column.spacing
    property alias topPadding: column.topPadding
    property alias bottomPadding: column.bottomPadding
    default property alias content: column.data

    implicitHeight: column.height
    contentHeight: column.height
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: QueltaScrollBar { }

    Column {
        id: column
        x: Math.round((view.width - width) / 2)
        width: Math.min(view.width, view.measure) - 2 * view.margin
    }

    readonly property Item focused: Window.activeFocusItem
    onFocusedChanged: {
        let within = focused, seen = focused
        while (within && within !== column) {
            if (within instanceof Flickable) seen = within      // of what scrolls by itself only the frame stands here
            within = within.parent
        }
        if (!within || !interactive) return
        const top = column.mapFromItem(seen, 0, 0).y
        contentY = Math.max(0, Math.min(contentHeight - height, Math.max(Math.min(contentY, top - 24), top + seen.height + 24 - height)))
    }
}
