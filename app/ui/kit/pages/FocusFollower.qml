import Quelta.Kit
import QtQuick

/// Keyboard navigation in a scrolling view: keeps the focused control visible, moves the focus on
/// when that control is removed, and scrolls with the arrow and page keys.
Item {
    id: follower
    required property Flickable view
    // The arrow keys move from row to row. When the focus enters, or after scrolling by page, it
    // moves to a visible row.
    property RowFocus rows: null
    property bool leads: false  // the arrow keys move to the nearest button in their direction
    readonly property Item focused: Window.activeFocusItem
    property bool inside: false
    // no control of the page has the focus, as while the focused one is disabled or a dialog is
    // open
    property bool released: false
    // handled immediately, since an item that becomes visible may take the focus right away
    Window.onActiveFocusItemChanged: {
        const focused = Window.activeFocusItem
        const returns = released && focused === latest
        released = !focused?.activeFocusOnTab
            || (!rows && dialogAround(focused) !== dialogAround(view))
        let within = focused, seen = focused
        while (within && within !== view.contentItem) {
            // for nested scrolling views, only the outer frame counts
            if (within instanceof Flickable) seen = within
            within = within.parent
        }
        const comes = within && !inside
        inside = within !== null
        if (inside) rows?.visit(focused)
        if (inside && focused.activeFocusOnTab) {
            latest = focused
            place = placeOf(focused)
        }
        // Doesn't scroll after a click, nor while the focused control is disabled: then only the
        // surrounding focus scope has the focus. Nor when the focus returns, since the learner may
        // have scrolled away before.
        if (
            !within || !view.interactive || InputModality.isPressing() || returns
            || focused instanceof FocusScope && !focused.activeFocusOnTab
        )
            return
        // the focus isn't settled yet
        if (comes && focused === latest && rows?.nearestInSight(middle))
            return Qt.callLater(() => { if (inside) goOnInSight(middle) })
        scrollIntoView(seen)
    }
    readonly property Pressable button: inside ? focused as Pressable : null
    readonly property Item unfolding: button && rows ? rows.rowOf(button) : button
    Connections {
        target: follower.unfolding
        function onHeightChanged() {
            if (follower.button.visualFocus) follower.scrollIntoView(follower.unfolding)
        }
    }

    Connections {
        target: follower.view
        function onContentHeightChanged() { if (!follower.rows) follower.stayInSight() }
    }
    /// When the content above the focused control changes, as when search results disappear.
    function stayInSight() {
        if (!inside || focused !== latest) return
        const wasAway = isAway(place)
        place = placeOf(focused)
        if (isAway(place) && !wasAway) scrollIntoView(focused)
    }

    property Item latest: null  // the control that had the focus; null after it was destroyed
    property rect place         // its rectangle
    readonly property real middle: (place.top + place.bottom) / 2
    onLatestChanged: if (!latest) removal.start()
    readonly property bool hidden: latest !== null && view.visible && !latest.visible
    onHiddenChanged: if (hidden) removal.start()
    Timer { id: removal; interval: 50; onTriggered: follower.replace() }    // after the layout
    /// Focuses the control that is now in the place of the removed one, unless another has the
    /// focus or the user has scrolled away.
    function replace() {
        let scope = rows ? view : view.parent   // otherwise the view has it after scrolling
        while (scope && scope !== focused) scope = scope.parent
        const seen = place.bottom > view.contentY && place.top < view.contentY + view.height
        const taken = focused?.activeFocusOnTab && focused.visible
        if (!(scope || inside) || taken || !seen) return
        nearest(Infinity, other => difference(placeOf(other), place))?.forceActiveFocus()
    }
    function dialogAround(item): Item {
        while (item && !(item instanceof FocusTrap)) item = item.parent
        return item
    }
    function difference(one: rect, other: rect): real {
        return Math.abs(one.left - other.left)
            + Math.abs(one.top - other.top)
            + Math.abs(one.right - other.right)
            + Math.abs(one.bottom - other.bottom)
    }

    function goOnInSight(y: real) {
        rows?.nearestInSight(y)?.forceActiveFocus(Qt.TabFocusReason)
    }
    function bound(low: real, value: real, high: real): real {
        return Math.max(low, Math.min(value, high))
    }
    function scrollTo(y: real) {
        view.contentY = bound(
            view.originY - view.topMargin, y,
            view.originY + view.contentHeight + view.bottomMargin - view.height
        )
    }
    function scrollIntoView(control) {
        const last = view.contentItem.mapFromItem(control, 0, -24).y,
            first = last + control.height + 48 - view.height
        scrollTo(bound(Math.min(first, last), view.contentY, Math.max(first, last)))
    }
    /// New content is seen, and entered by the keyboard, from its top.
    function startOver() {
        scrollTo(-Infinity)
        if (!inside) rows?.visit(null)
    }
    function holds(control): bool {
        while (control && control !== view.contentItem) control = control.parent
        return control !== null
    }
    readonly property int edge: 2  // tolerance, since adjacent cells may overlap by their borders
    function placeOf(control): rect {
        return view.contentItem.mapFromItem(control, 0, 0, control.width, control.height)
    }
    /// Distance between two rectangles in the direction of an arrow key. Infinite if they don't
    /// overlap in the other axis.
    function distance(key: int, from: rect, to: rect): real {
        const level = to.top + edge < from.bottom && from.top + edge < to.bottom,
            below = to.left + edge < from.right && from.left + edge < to.right
        switch (key) {
        case Qt.Key_Up: return below ? from.top - to.bottom : Infinity
        case Qt.Key_Down: return below ? to.top - from.bottom : Infinity
        case Qt.Key_Left: return level ? from.left - to.right : Infinity
        case Qt.Key_Right: return level ? to.left - from.right : Infinity
        default: return Infinity
        }
    }
    /// The control of the view with the smallest distance, which must be less than `limit`, or
    /// null.
    function nearest(limit: real, distanceTo: var): Item {
        // the Tab chain may not return to the focused item, nor to the one after it
        const passed = new Set()
        let other = focused.nextItemInFocusChain(), found = null
        while (!passed.has(other)) {
            passed.add(other)
            const far = holds(other) ? distanceTo(other) : Infinity
            if (far < limit) {
                found = other
                limit = far
            }
            other = other.nextItemInFocusChain()
        }
        return found
    }
    function buttonBeside(key: int): Item {
        const from = placeOf(focused)
        return nearest(96, other => {
            const far = other instanceof Pressable
                ? distance(key, from, placeOf(other))
                : Infinity
            return far < -edge ? Infinity : far
        })
    }
    /// What a screen reader says next. The keys to the sides lead through a line of buttons, so
    /// that the others go to the nearest button of the next line, if there is one.
    function readOn(key: int): Item {
        const down = key === Qt.Key_Down, aside = down ? Qt.Key_Right : Qt.Key_Left
        const beside = ReadingOrder.beside(view.contentItem, focused, down)
        let last = focused, next = beside
        while (
            last instanceof Pressable && next instanceof Pressable
                && distance(aside, placeOf(last), placeOf(next)) < 96
        ) {
            last = next
            next = ReadingOrder.beside(view.contentItem, last, down)
        }
        if (!next) return beside
        const between = focused instanceof Pressable && next instanceof Pressable,
            button = between ? buttonBeside(key) : null
        if (button && placeOf(button).top === placeOf(next).top) return button
        return next
    }
    /// The completely visible button that is nearest to `y`, which was scrolled away.
    function buttonInSight(y: real): Item {
        const top = view.contentY, bottom = top + view.height
        return nearest(Infinity, other => {
            const at = placeOf(other)
            if (!(other instanceof Pressable) || at.top < top || at.bottom > bottom) return Infinity
            return y <= top ? at.top - top : bottom - at.bottom
        })
    }
    /// Where Tab goes on after the focused control was scrolled away.
    function firstInSight(): Item {
        return nearest(Infinity, other => {
            const far = placeOf(other).top - view.contentY
            return far < 0 ? Infinity : far
        })
    }
    function isAway(at: rect): bool {
        return at.bottom <= view.contentY || at.top >= view.contentY + view.height
    }
    /// Target of an arrow key or Tab, or null.
    function beside(event: var): Item {
        if (event.key === Qt.Key_Tab && !rows)
            return focused === view || (inside && isAway(placeOf(focused))) ? firstInSight() : null
        const up = event.key === Qt.Key_Up, down = event.key === Qt.Key_Down
        if (leads && (up || down) && !event.modifiers) {
            const read = readOn(event.key)
            if (read) return read
        }
        // in a text that was clicked, the arrow keys scroll
        if (!inside || !focused.activeFocusOnTab || event.modifiers & ~Qt.KeypadModifier)
            return null
        if (rows) return up || down ? rows.beside(focused, down) : null
        return leads && focused instanceof Pressable ? buttonBeside(event.key) : null
    }
    function turn(event: var) {
        const next = beside(event),
            page = view.height - Math.min(48, view.height / 4), before = view.contentY,
            took = inside && focused.activeFocusOnTab  // scrolling far destroys the focused row
        const way = {
            [Qt.Key_Up]: -48, [Qt.Key_Down]: 48, [Qt.Key_PageUp]: -page, [Qt.Key_PageDown]: page,
            [Qt.Key_Home]: -Infinity, [Qt.Key_End]: Infinity
        }[event.key]
        if (next) next.forceActiveFocus(Qt.TabFocusReason)
        else if (way && view.interactive) scrollTo(before + way)
        // at the end of the view, the key is left to the surrounding items
        event.accepted = next !== null || view.contentY !== before
        if (!took || next || !event.accepted) return
        // Enter must not press what nobody can see
        const from = isFinite(way) ? middle : way
        if (rows) goOnInSight(from)
        else if (focused instanceof Pressable && isAway(placeOf(focused)))
            (leads && buttonInSight(from) || view).forceActiveFocus(Qt.TabFocusReason)
    }
}
