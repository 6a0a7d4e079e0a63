#pragma once
#include "input_modality.h"
#include "quick_press.h"
#include <private/qquickabstractbutton_p.h>
#include <private/qquickaccessibleattached_p.h>

/// A button with the accessible role and state that QML sets, which the base class would override.
/// Supports accessible actions.
class ButtonBase : public QQuickAbstractButton {
    Q_OBJECT
    QML_ELEMENT
    // identifies the object of the action, if that can change while the button exists
    Q_PROPERTY(QString subject MEMBER subject_ WRITE setSubject FINAL)
    // the object has just changed, so that the learner can't have read it yet
    Q_PROPERTY(bool fresh READ isFresh FINAL)
    // each quick click counts, as on "Next"; on others, a second one would undo or repeat the first
    Q_PROPERTY(bool repeats MEMBER repeats_ FINAL)
    // still processing the last press: ignores others, and keeps the focus
    Q_PROPERTY(bool busy READ isBusy WRITE setBusy NOTIFY busyChanged FINAL)
    // it only shows a text, which screen readers read
    Q_PROPERTY(bool readOnly MEMBER readOnly_ WRITE setReadOnly NOTIFY readOnlyChanged FINAL)
public:
    void setSubject(const QString &subject) {
        if (!subject_.isEmpty() && subject != subject_) changed_.start();
        subject_ = subject;
    }
    bool isBusy() const { return busy_; }
    void setBusy(bool busy) {
        if (busy == busy_) return;
        busy_ = busy;
        if (busy) setPressed(false);
        emit busyChanged();
    }
    void setReadOnly(bool readOnly) {
        if (readOnly == readOnly_) return;
        readOnly_ = readOnly;
        setAcceptedMouseButtons(readOnly ? Qt::NoButton : Qt::LeftButton);
        setAcceptTouchEvents(!readOnly);
        setFocusPolicy(readOnly ? Qt::NoFocus : Qt::StrongFocus);
        setHoverEnabled(!readOnly);
        if (auto *said = accessibleAttached(); said && said->role() != QAccessible::NoRole)
            said->setRole(readOnly ? QAccessible::StaticText : QAccessible::Button);
        emit readOnlyChanged();
    }
    /// Whoever has pressed another button since has noticed it, unless a mistake would matter. Then
    /// it takes longer, since a slow second press would still be meant for the former object.
    bool isFresh() const {
        return repeats_ ? lastPressed_ == this && isRecent(changed_) : isRecent(changed_, 2);
    }

signals:
    void busyChanged();
    void readOnlyChanged();

protected:
    QAccessible::Role accessibleRole() const override {
        if (readOnly_) return QAccessible::StaticText;
        const auto *said = accessibleAttached();
        return said && said->role() != QAccessible::NoRole ? said->role() : QAccessible::Button;
    }
    void accessibilityActiveChanged(bool active) override {
        QQuickControl::accessibilityActiveChanged(active);
        if (!active) return;
        maybeSetAccessibleName(text());
        for (auto action :
            {&QQuickAccessibleAttached::pressAction, &QQuickAccessibleAttached::toggleAction})
            connect(
                accessibleAttached(), action, this, &ButtonBase::activate, Qt::UniqueConnection);
    }

    /// Shows the focus ring whenever the keyboard is in use, also after a click by key or a
    /// programmatic focus change.
    bool event(QEvent *event) override {
        if ((event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease) &&
            QList{Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter}.contains(
                static_cast<QKeyEvent *>(event)->key())) {
            // ignore auto-repeat
            if (readOnly_) return event->ignore(), false;
            if (static_cast<QKeyEvent *>(event)->isAutoRepeat()) return true;
            if (event->type() == QEvent::KeyPress) {
                if (busy_ || isFresh()) return true;
                lastPressed_ = this;
                setFocusReason(Qt::TabFocusReason);
            }
        }
        if (busy_ && event->isPointerEvent() && static_cast<QPointerEvent *>(event)->isBeginEvent())
            return true;
        return QQuickAbstractButton::event(event);
    }
    void focusInEvent(QFocusEvent *event) override {
        QQuickAbstractButton::focusInEvent(event);
        if (event->reason() == Qt::OtherFocusReason &&
            AppEngine::of(this).provided<InputModality>()->isKeyboard())
            setFocusReason(Qt::TabFocusReason);
    }

    /// Ignores the second press of a double click, and faster ones that follow. If the button
    /// `repeats`, only where it has appeared or changed its object in between.
    void mousePressEvent(QMouseEvent *event) override {
        steps_ = repeats_ && lastPressed_ == this;
        if (isFresh() || (!repeats_ && follows(ignored_, event, 2)) ||
            (!steps_ && repeatsLastPress(event)))
            return void(ignored_ = event->timestamp());
        lastPressed_ = this;
        lastPress_ = event->timestamp();
        lastPlace_ = event->scenePosition();
        QQuickAbstractButton::mousePressEvent(event);
    }
    void mouseDoubleClickEvent(QMouseEvent *event) override {
        QQuickAbstractButton::mouseDoubleClickEvent(event);
        if (steps_) return;
        ignored_ = event->timestamp();
        ungrabMouse();
    }
    void mouseMoveEvent(QMouseEvent *event) override {
        if (ignored_ < lastPress_) QQuickAbstractButton::mouseMoveEvent(event);
    }

private:
    /// Takes the focus as a click does, since fields save what was typed when they lose it.
    void activate() {
        if (busy_) return;
        if (focusPolicy() & Qt::ClickFocus) forceActiveFocus();
        emit clicked();
    }
    /// Whether it is the second press of a double click, also of an unsteady one, which Qt takes
    /// for two clicks.
    static bool repeatsLastPress(const QMouseEvent *event) {
        return follows(lastPress_, event) && isSamePlace(event->scenePosition(), lastPlace_);
    }
    /// Whether the event comes within the interval of a double click, or within this part of it.
    static bool follows(
        const std::optional<quint64> &press, const QMouseEvent *event, int part = 1) {
        return press &&
            event->timestamp() - *press <=
            quint64(QGuiApplication::styleHints()->mouseDoubleClickInterval() / part);
    }
    QQuickAccessibleAttached *accessibleAttached() const {
        return qobject_cast<QQuickAccessibleAttached *>(
            qmlAttachedPropertiesObject<QQuickAccessibleAttached>(this, false));
    }
    static inline const ButtonBase *lastPressed_ = nullptr;  // of all buttons; only compared
    static inline std::optional<quint64> lastPress_;         // its time and place
    static inline QPointF lastPlace_;
    std::optional<quint64> ignored_;  // time of the last press that was ignored
    QString subject_;
    bool repeats_ = false, readOnly_ = false, busy_ = false;
    bool steps_ = false;  // it repeats, and got the press before this one, too
    QElapsedTimer changed_;
};
