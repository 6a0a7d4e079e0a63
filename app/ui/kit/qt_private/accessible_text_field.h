#pragma once
#include <private/qaccessiblequickitem_p.h>

/// What assistive technology reads of a field. By itself it is told the letters of a password,
/// which it would read aloud, but not the name of their field.
class AccessibleTextField : public QAccessibleQuickItem {
public:
    using QAccessibleQuickItem::QAccessibleQuickItem;
    /// For whoever asks how an object is to be read.
    static QAccessibleInterface *of(const QString &type, QObject *object) {
        return type == "QQuickTextInput"
            ? new AccessibleTextField(static_cast<QQuickItem *>(object))
            : nullptr;
    }

    QString text(QAccessible::Text what) const override {
        if (what == QAccessible::Name && isHidden()) return object()->property("name").toString();
        const QString text = QAccessibleQuickItem::text(what);
        return what == QAccessible::Value ? shown(text) : text;
    }
    QString text(int from, int to) const override {
        return shown(QAccessibleQuickItem::text(from, to));
    }

private:
    bool isHidden() const { return state().passwordEdit; }
    QString shown(const QString &text) const {
        return isHidden() ? QString(text.size(), u'•') : text;
    }
};
