#pragma once
#include <private/qquickabstractbutton_p.h>
#include <private/qquickaccessibleattached_p.h>
#include <QGuiApplication>
#include <QStyleHints>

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

    /// Whoever pressed it by keyboard still sees where the keyboard is once it has worked and can be pressed again.
    void focusOutEvent(QFocusEvent *event) override {
        const auto reason = focusReason();
        QQuickAbstractButton::focusOutEvent(event);
        if (!isEnabled()) setFocusReason(reason);
    }
    void focusInEvent(QFocusEvent *event) override {
        const auto reason = focusReason();
        QQuickAbstractButton::focusInEvent(event);
        if (event->reason() == Qt::OtherFocusReason) setFocusReason(reason);
    }

    /// The second half of a double press does nothing on a button that came under the pointer in between.
    void mousePressEvent(QMouseEvent *event) override {
        before_ = std::exchange(latest_, event->timestamp());
        QQuickAbstractButton::mousePressEvent(event);
    }
    void mouseDoubleClickEvent(QMouseEvent *event) override {
        QQuickAbstractButton::mouseDoubleClickEvent(event);
        const bool both = before_ && *latest_ - *before_ <= quint64(QGuiApplication::styleHints()->mouseDoubleClickInterval());
        if (!both) ungrabMouse();
    }

private:
    std::optional<quint64> before_, latest_;  // when it was pressed
};
