#include "accessible_events.h"
#include <private/qguiapplication_p.h>
#include <QQuickItem>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

bool isWorthTelling(const QAccessibleEvent &event) {
    using enum QAccessible::Event;
    const bool isText =
        QList{TextCaretMoved, TextInserted, TextRemoved, TextUpdated, TextSelectionChanged}
            .contains(event.type());
    const auto *item = qobject_cast<QQuickItem *>(event.object());
    return !isText || !item || item->hasActiveFocus();
}

void tellScreenReader(QAccessibleEvent *event) {
    if (isWorthTelling(*event))
        QGuiApplicationPrivate::platformIntegration()->accessibility()->notifyAccessibilityUpdate(
            event);
}
