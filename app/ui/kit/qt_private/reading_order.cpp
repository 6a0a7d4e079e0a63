/*
 * Walks depth-first through the accessible parts below a column, lists its texts and focusable
 * controls, and returns the neighbour of a given item. The list is built anew on each call, so it
 * follows changes of the page.
 */
#include "reading_order.h"
#include "accessible_items.h"

static bool isText(const QAccessibleInterface &part) {
    const bool hasRole =
        part.role() == QAccessible::StaticText || part.role() == QAccessible::Heading;
    return hasRole && !part.text(QAccessible::Name).isEmpty();
}

/// The texts inside a control are a part of its name.
static void addReadable(QQuickItem *item, bool isControl, QList<QQuickItem *> &found) {
    for (QObject *part : accessiblePartsOf(item)) {
        auto *child = static_cast<QQuickItem *>(part);
        if (!child->isEnabled()) continue;  // can't have the focus
        const bool takesFocus = child->activeFocusOnTab();
        const bool isRead = !isControl && isText(*QAccessible::queryAccessibleInterface(child));
        if (takesFocus || isRead) found += child;
        // A text is a leaf. Inside a control, only further controls are found.
        if (!isRead) addReadable(child, isControl || takesFocus, found);
    }
}

QQuickItem *ReadingOrder::beside(QQuickItem *column, QQuickItem *item, bool after) const {
    if (!QAccessible::isActive()) return nullptr;
    QList<QQuickItem *> order;
    addReadable(column, false, order);
    const auto place = order.indexOf(item);
    // An absent item has place -1: forward gives index 0, the first entry, and backward -2, for
    // which `value()` returns null, as it does past either end.
    return order.value(after ? place + 1 : place - 1);
}
