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
        // the second press of a double click may find that its button has given the focus to a
        // field
        if (event->type() == QEvent::MouseButtonPress) pressed_ = true;
        if (event->type() == QEvent::MouseButtonDblClick) pressed_ = false;
        if (event->type() != QEvent::MouseButtonRelease || where != window() || !pressed_)
            return false;
        const auto *release = static_cast<QMouseEvent *>(event);
        if (release->button() != Qt::LeftButton) return false;
        const QObject *taker = release->exclusiveGrabber(release->points().first());
        const bool beside =
            !taker || taker->inherits("QQuickFlickable") || taker->property("endsTyping").toBool();
        QQuickItem *holder = window()->activeFocusItem();
        if (beside && holder && holder->activeFocusOnTab())
            FieldScope::around(holder)->setFocus(false);
        return false;
    }

private:
    bool pressed_ = false;
};
