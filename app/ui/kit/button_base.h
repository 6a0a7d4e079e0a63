#pragma once
#include <private/qquickabstractbutton_p.h>
#include <private/qquickaccessibleattached_p.h>

/// A button that tells assistive technology what its QML says. The one it stands on would replace role and state by its own.
class ButtonBase : public QQuickAbstractButton {
    Q_OBJECT
    QML_ELEMENT
protected:
    QAccessible::Role accessibleRole() const override {
        const auto *told = qobject_cast<QQuickAccessibleAttached *>(qmlAttachedPropertiesObject<QQuickAccessibleAttached>(this, false));
        return told && told->role() != QAccessible::NoRole ? told->role() : QAccessible::Button;
    }
    void accessibilityActiveChanged(bool active) override {
        QQuickControl::accessibilityActiveChanged(active);
        if (active) maybeSetAccessibleName(text());
    }
};
