#pragma once
#include "field_scope.h"
#include <QQuickWindow>

/// Removes the focus from a text field after a click on the background or on a scroll view.
class DismissKeyboardOnTap : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
protected:
    void itemChange(ItemChange change, const ItemChangeData &data) override {
        if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
        QQuickItem::itemChange(change, data);
    }
    bool eventFilter(QObject *where, QEvent *event) override {
        if (event->type() != QEvent::MouseButtonRelease || where != window()) return false;
        const auto *release = static_cast<QPointerEvent *>(event);
        const QObject *taker = release->exclusiveGrabber(release->points().first());
        const bool beside =
            !taker || taker->inherits("QQuickFlickable") || taker->property("endsTyping").toBool();
        QQuickItem *holder = window()->activeFocusItem();
        if (beside && holder && holder->activeFocusOnTab())
            FieldScope::around(holder)->setFocus(false);
        return false;
    }
};
