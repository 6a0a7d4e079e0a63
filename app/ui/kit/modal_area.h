#pragma once
#include <QQuickItem>
#include <private/qquickitem_p.h>
#include <QtQml/qqmlregistration.h>

/// An area that the Tab key does not leave.
class ModalArea : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
public:
    ModalArea() {
        setFlag(ItemIsFocusScope);
        QQuickItemPrivate::get(this)->isTabFence = true;
    }
};
