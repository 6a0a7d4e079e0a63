import QtQuick

/// Lies in a view that scrolls: whoever moves on by keyboard sees where, and turns its pages.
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
        scrollTo(bound(Math.min(first, last), view.contentY, Math.max(first, last)))
    }
    function bound(low: real, value: real, high: real): real { return Math.max(low, Math.min(value, high)) }
    function scrollTo(y: real) {
        view.contentY = bound(view.originY - view.topMargin, y, view.originY + view.contentHeight + view.bottomMargin - view.height)
    }
    function turn(event: var) {
        const page = view.height - 48
        const way = { [Qt.Key_Up]: -48, [Qt.Key_Down]: 48, [Qt.Key_PageUp]: -page, [Qt.Key_PageDown]: page, [Qt.Key_Home]: -Infinity, [Qt.Key_End]: Infinity }[event.key]
        if (!way || !view.interactive) return
        scrollTo(view.contentY + way)
        event.accepted = true
    }
}
