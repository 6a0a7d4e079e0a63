import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Scrolls when its content is taller than its room, and then whoever moves on by keyboard sees where.
Flickable {
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: QueltaScrollBar { }

    readonly property Item focused: Window.activeFocusItem
    onFocusedChanged: {
        let within = focused, seen = focused
        while (within && within !== contentItem) {
            if (within instanceof Flickable) seen = within      // of what scrolls by itself only the frame stands here
            within = within.parent
        }
        if (!within || !interactive) return
        const last = contentItem.mapFromItem(seen, 0, -24).y, first = last + seen.height + 48 - height    // where it is in sight
        const bound = (low, value, high) => Math.max(low, Math.min(value, high))
        contentY = bound(0, bound(Math.min(first, last), contentY, Math.max(first, last)), contentHeight - height)
    }
}
