#include "calm_wheel.h"
#include <QEvent>
#include <private/qquickflickable_p_p.h>

bool CalmWheel::eventFilter(QObject *where, QEvent *event) {
    if (event->type() != QEvent::Wheel) return false;
    auto *view = qobject_cast<QQuickFlickable *>(where);
    if (view && !view->isMoving()) QQuickFlickablePrivate::get(view)->vData.velocityBuffer.clear();
    return false;
}
