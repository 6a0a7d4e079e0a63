/*
 * Stands between Qt and the platform's accessibility: each event is checked against the state of
 * its item, and is either passed on unchanged or dropped.
 */
#include "accessible_events.h"
#include <private/qguiapplication_p.h>
#include <private/qquickitem_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

bool isWorthTelling(const QAccessibleEvent &event) {
    const auto *item = qobject_cast<QQuickItem *>(event.object());
    if (!item) return true;
    using enum QAccessible::Event;
    const bool isText =
        QList{TextCaretMoved, TextInserted, TextRemoved, TextUpdated, TextSelectionChanged}
            .contains(event.type());
    // replacing a hidden text, such as a password, would tell its letters
    const bool isSecret = event.type() == TextUpdated && item->property("echoMode").toInt();
    // Changes of text count in the focused item alone, other events in any item that is completely
    // created. Hidden text stays silent even with the focus.
    return QQuickItemPrivate::get(item)->componentComplete && (!isText || item->hasActiveFocus()) &&
        !isSecret;
}

void tellScreenReader(QAccessibleEvent *event) {
    if (isWorthTelling(*event))
        QGuiApplicationPrivate::platformIntegration()->accessibility()->notifyAccessibilityUpdate(
            event);
}
