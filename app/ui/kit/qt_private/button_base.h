#pragma once
#include "input_modality.h"
#include <private/qquickabstractbutton_p.h>
#include <private/qquickaccessibleattached_p.h>
#include <QElapsedTimer>
#include <QStyleHints>

/// A button that tells assistive technology what its QML says, and is pressed by it too. The one it
/// stands on would replace role and state by its own.
class ButtonBase : public QQuickAbstractButton {
    Q_OBJECT
    QML_ELEMENT
    // what it works on, where that changes while the button stays
    Q_PROPERTY(QString subject MEMBER subject_ WRITE setSubject FINAL)
    // nobody has seen yet what it works on now
    Q_PROPERTY(bool fresh READ isFresh FINAL)
public:
    void setSubject(const QString &subject) {
        if (!subject_.isEmpty() && subject != subject_) changed_.start();
        subject_ = subject;
    }
    bool isFresh() const {
        return changed_.isValid() &&
            !changed_.hasExpired(QGuiApplication::styleHints()->mouseDoubleClickInterval());
    }

protected:
    QAccessible::Role accessibleRole() const override {
        const auto *said = told();
        return said && said->role() != QAccessible::NoRole ? said->role() : QAccessible::Button;
    }
    void accessibilityActiveChanged(bool active) override {
        QQuickControl::accessibilityActiveChanged(active);
        if (!active) return;
        maybeSetAccessibleName(text());
        for (auto action :
            {&QQuickAccessibleAttached::pressAction, &QQuickAccessibleAttached::toggleAction})
            connect(told(), action, this, &ButtonBase::pressFromAfar, Qt::UniqueConnection);
    }

    /// Whoever uses the keyboard sees where it is: on a button that is pressed by it, that it was
    /// led to, or that has worked and can be pressed again.
    bool event(QEvent *event) override {
        if ((event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease) &&
            QList{Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter}.contains(
                static_cast<QKeyEvent *>(event)->key())) {
            // a key that is held down presses once
            if (static_cast<QKeyEvent *>(event)->isAutoRepeat()) return true;
            if (event->type() == QEvent::KeyPress) {
                if (isFresh()) return true;
                setFocusReason(Qt::TabFocusReason);
            }
        }
        return QQuickAbstractButton::event(event);
    }
    void focusInEvent(QFocusEvent *event) override {
        QQuickAbstractButton::focusInEvent(event);
        if (event->reason() == Qt::OtherFocusReason &&
            AppEngine::of(this).provided<InputModality>()->isKeyboard())
            setFocusReason(Qt::TabFocusReason);
    }

    /// The second half of a double press does nothing on a button that came under the pointer in
    /// between, or works on something else by now.
    void mousePressEvent(QMouseEvent *event) override {
        if (isFresh()) return;
        before_ = std::exchange(latest_, event->timestamp());
        QQuickAbstractButton::mousePressEvent(event);
    }
    void mouseDoubleClickEvent(QMouseEvent *event) override {
        QQuickAbstractButton::mouseDoubleClickEvent(event);
        const bool both = before_ &&
            *latest_ - *before_ <=
                quint64(QGuiApplication::styleHints()->mouseDoubleClickInterval());
        if (!both) ungrabMouse();
    }

private:
    QQuickAccessibleAttached *told() const {
        return qobject_cast<QQuickAccessibleAttached *>(
            qmlAttachedPropertiesObject<QQuickAccessibleAttached>(this, false));
    }
    void pressFromAfar() {
        if (isEnabled()) emit clicked();
    }
    std::optional<quint64> before_, latest_;  // when it was pressed
    QString subject_;
    QElapsedTimer changed_;
};
