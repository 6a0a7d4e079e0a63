#pragma once
#include <private/qaccessiblequickitem_p.h>

/// Accessible interface of text fields. Qt's own exposes the characters of passwords, and not the
/// names of their fields.
class AccessibleTextField : public QAccessibleQuickItem {
public:
    using QAccessibleQuickItem::QAccessibleQuickItem;
    /// Factory for `QAccessible`.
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
