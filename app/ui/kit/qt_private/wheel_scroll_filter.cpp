#include "wheel_scroll_filter.h"
#include <private/qquickflickable_p.h>
#include <QStyleHints>

/// Adds a scroll distance, limited to the range of the content.
static double moved(double from, double way, double first, double last) {
    return way == 0 ? from : std::clamp(std::round(from + way), first, std::max(first, last));
}

bool WheelScrollFilter::eventFilter(QObject *where, QEvent *event) {
    auto *view = event->type() == QEvent::Wheel ? qobject_cast<QQuickFlickable *>(where) : nullptr;
    const auto *wheel = static_cast<QWheelEvent *>(event);
    // touchpads that send scroll phases use Qt's kinetic scrolling
    if (!view || !view->isInteractive() || wheel->phase() != Qt::NoScrollPhase) return false;
    const QPointF way = QPointF(wheel->angleDelta()) / -120 * 24 *
        QGuiApplication::styleHints()->wheelScrollLines();
    const double x = moved(view->contentX(), way.x(), view->originX() - view->leftMargin(),
        view->originX() + view->contentWidth() + view->rightMargin() - view->width());
    const double y = moved(view->contentY(), way.y(), view->originY() - view->topMargin(),
        view->originY() + view->contentHeight() + view->bottomMargin() - view->height());
    // at its end, so that an outer view can scroll
    if (x == view->contentX() && y == view->contentY()) return false;
    if (x != view->contentX()) view->setContentX(x);
    if (y != view->contentY()) view->setContentY(y);
    event->accept();
    return true;
}
