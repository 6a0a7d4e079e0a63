#pragma once
#include <QQuickItem>
#include <private/qquickitem_p.h>
#include <QtQml/qqmlregistration.h>

/// An area that the Tab key does not leave.
class FocusTrap : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
public:
    FocusTrap() {
        setFlag(ItemIsFocusScope);
        QQuickItemPrivate::get(this)->isTabFence = true;
    }

protected:
    /// The fence holds only what is inside it: while nothing there has the focus, Tab leads in from
    /// here.
    void keyPressEvent(QKeyEvent *event) override {
        const bool forward = event->key() == Qt::Key_Tab;
        if (!forward && event->key() != Qt::Key_Backtab) return event->ignore();
        childItems().first()->nextItemInFocusChain(forward)->forceActiveFocus(
            forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    }
};
