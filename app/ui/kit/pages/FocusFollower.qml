import Quelta.Kit
import QtQuick

/// Lies in a view that scrolls: whoever moves on by keyboard sees where, and turns its pages.
Item {
    id: follower
    required property Flickable view
    // the arrow keys lead from one to the next. Who comes in or turns the pages goes on where they
    // look
    property ListBase rows: null
    property bool leads: false         // the arrow keys lead to the button beside, if one is near
    readonly property Item focused: Window.activeFocusItem
    property bool inside: false
    // not a change of `focused`: what comes into sight may take the focus at once
    Window.onActiveFocusItemChanged: {
        const focused = Window.activeFocusItem
        let within = focused, seen = focused
        while (within && within !== view.contentItem) {
            // of what scrolls by itself only the frame stands here
            if (within instanceof Flickable) seen = within
            within = within.parent
        }
        const comes = within && !inside
        inside = within !== null
        // nothing moves under the pointer, nor when a control is disabled that had the focus: then
        // only what lies around it has it
        if (
            !within || !view.interactive || InputModality.isPressing()
            || focused instanceof FocusScope
        )
            return
        // the focus is still on its way
        if (comes && rows && rows.nearestInSight(focused) !== focused)
            return Qt.callLater(goOnInSight)
        // where it is in sight
        const last = view.contentItem.mapFromItem(seen, 0, -24).y,
            first = last + seen.height + 48 - view.height
        scrollTo(bound(Math.min(first, last), view.contentY, Math.max(first, last)))
    }
    function goOnInSight() { if (rows && inside) goTo(rows.nearestInSight(focused)) }
    function goTo(control) { if (control !== focused) control.forceActiveFocus(Qt.TabFocusReason) }
    function bound(low: real, value: real, high: real): real {
        return Math.max(low, Math.min(value, high))
    }
    function scrollTo(y: real) {
        view.contentY = bound(
            view.originY - view.topMargin, y,
            view.originY + view.contentHeight + view.bottomMargin - view.height
        )
    }
    function holds(control): bool {
        while (control && control !== view.contentItem) control = control.parent
        return control !== null
    }
    readonly property int edge: 2      // cells may share their lines
    function placeOf(control): rect {
        return view.contentItem.mapFromItem(control, 0, 0, control.width, control.height)
    }
    /// How far it is from one place to another in the direction of an arrow key. Beside each other
    /// they have to lie.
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
    function buttonBeside(key: int): Item {
        // what has the focus may itself be no stop of Tab
        const from = placeOf(focused), first = focused.nextItemInFocusChain()
        let other = first, nearest = null, way = 96
        do {
            const far = other instanceof Pressable && holds(other)
                ? distance(key, from, placeOf(other))
                : Infinity
            if (far >= -edge && far < way) {
                nearest = other
                way = far
            }
            other = other.nextItemInFocusChain()
        } while (other !== first)
        return nearest
    }
    /// What an arrow key leads to, or nothing.
    function beside(event: var): Item {
        const up = event.key === Qt.Key_Up, down = event.key === Qt.Key_Down
        if (!inside || event.modifiers & ~Qt.KeypadModifier) return null
        if (rows) return up || down ? rows.beside(focused, down) : null
        return leads && focused instanceof Pressable ? buttonBeside(event.key) : null
    }
    function turn(event: var) {
        const next = beside(event), page = view.height - 48, before = view.contentY
        const way = {
            [Qt.Key_Up]: -48, [Qt.Key_Down]: 48, [Qt.Key_PageUp]: -page, [Qt.Key_PageDown]: page,
            [Qt.Key_Home]: -Infinity, [Qt.Key_End]: Infinity
        }[event.key]
        if (next) goTo(next)
        else if (way && view.interactive) scrollTo(before + way)
        // at its end the key is for what lies around
        event.accepted = next !== null || view.contentY !== before
        if (!next && event.accepted) goOnInSight()
    }
}
