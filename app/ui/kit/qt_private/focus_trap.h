#pragma once
#include <QQuickItem>
#include <private/qquickitem_p.h>
#include <QtQml/qqmlregistration.h>

/// An area that keeps the focus inside when Tab is pressed. Assistive technology can't use what is
/// below it either.
class FocusTrap : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    // it was closed, and its closing animation is running
    Q_PROPERTY(bool leaving MEMBER leaving_ NOTIFY leavingChanged FINAL)
public:
    FocusTrap() {
        setFlag(ItemIsFocusScope);
        QQuickItemPrivate::get(this)->isTabFence = true;
    }
    bool isLeaving() const { return leaving_; }

signals:
    void leavingChanged();

protected:
    /// Qt's tab fence only works if an item inside has the focus. Otherwise this moves the focus
    /// inside.
    void keyPressEvent(QKeyEvent *event) override {
        const bool forward = event->key() == Qt::Key_Tab;
        if (!forward && event->key() != Qt::Key_Backtab) return event->ignore();
        childItems().first()->nextItemInFocusChain(forward)->forceActiveFocus(
            forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    }

private:
    bool leaving_ = false;
};
