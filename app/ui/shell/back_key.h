#pragma once
#include <QQuickWindow>
#include <QtQml/qqmlregistration.h>

/// Handles Alt+Left before the focused control, which may treat it as a normal arrow key. There is
/// nothing forward, so Alt+Right does nothing.
class BackKey : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
signals:
    void pressed();

protected:
    void itemChange(ItemChange change, const ItemChangeData &data) override {
        if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
        QQuickItem::itemChange(change, data);
    }
    bool eventFilter(QObject *where, QEvent *event) override {
        if (event->type() != QEvent::KeyPress || where != window()) return false;
        const auto *key = static_cast<QKeyEvent *>(event);
        const QQuickItem *holder = window()->activeFocusItem();
        const bool here = holder && (holder == parentItem() || parentItem()->isAncestorOf(holder));
        if (!here) return false;
        if (key->matches(QKeySequence::Forward)) return true;
        // some platforms include Backspace, which deletes text here
        if (!key->matches(QKeySequence::Back) || key->key() == Qt::Key_Backspace) return false;
        if (!key->isAutoRepeat()) emit pressed();
        return true;
    }
};
