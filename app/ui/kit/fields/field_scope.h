#pragma once
#include <QQuickItem>
#include <QtQml/qqmlregistration.h>

/// A control around a text field. It loses and gets the focus as a whole, and remembers which of
/// its parts had it.
class FieldScope : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
public:
    FieldScope() { setFlag(ItemIsFocusScope); }
    /// The outermost one around an item, or the item itself.
    Q_INVOKABLE static QQuickItem *around(QQuickItem *item) {
        for (QQuickItem *outer = item; outer; outer = outer->parentItem())
            if (qobject_cast<FieldScope *>(outer)) item = outer;
        return item;
    }
};
