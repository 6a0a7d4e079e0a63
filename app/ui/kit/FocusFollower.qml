import QtQuick

/// Lies in a view that scrolls: whoever moves on by keyboard sees where.
Item {
    required property Flickable view
    readonly property Item focused: Window.activeFocusItem
    onFocusedChanged: {
        let within = focused, seen = focused
        while (within && within !== view.contentItem) {
            if (within instanceof Flickable) seen = within      // of what scrolls by itself only the frame stands here
            within = within.parent
        }
        if (!within || !view.interactive) return
        const last = view.contentItem.mapFromItem(seen, 0, -24).y, first = last + seen.height + 48 - view.height    // where it is in sight
        const bound = (low, value, high) => Math.max(low, Math.min(value, high))
        const top = view.originY - view.topMargin, bottom = view.originY + view.contentHeight + view.bottomMargin - view.height
        view.contentY = bound(top, bound(Math.min(first, last), view.contentY, Math.max(first, last)), bottom)
    }
}
