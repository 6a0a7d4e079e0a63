#pragma once
#include <private/qguiapplication_p.h>
#include <QAccessible>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

/// Enables accessibility while it exists.
struct ScreenReader {
    ScreenReader() {
        accessibility()->setActive(true);
        announced.clear();
        edits.clear();
        before_ = QAccessible::installUpdateHandler([](QAccessibleEvent *event) {
            const auto *item =
                event->type() == QAccessible::ObjectShow ? event->accessibleInterface() : nullptr;
            if (item && item->role() == QAccessible::Notification)
                announced += item->text(QAccessible::Name);
            if (event->type() == QAccessible::TextUpdated)
                note(*static_cast<QAccessibleTextUpdateEvent *>(event));
        });
    }
    ~ScreenReader() {
        QAccessible::installUpdateHandler(before_);
        accessibility()->setActive(false);
    }
    static QPlatformAccessibility *accessibility() {
        return QGuiApplicationPrivate::platformIntegration()->accessibility();
    }

    /// What was said without a change of the focus.
    static inline QStringList announced;
    /// What was removed and added in text fields.
    static inline QStringList edits;

    /// All accessible texts of a window or item. Includes invisible items, since some screen
    /// readers read them too.
    QString read(QObject &object) const {
        return read(QAccessible::queryAccessibleInterface(&object)).join('\n');
    }

private:
    QAccessible::UpdateHandler before_;
    static void note(const QAccessibleTextUpdateEvent &edit) {
        const QString removed = edit.textRemoved(), added = edit.textInserted();
        edits += (removed.isEmpty() ? "" : '-' + removed) + (added.isEmpty() ? "" : '+' + added) +
            " at " + QString::number(edit.changePosition());
    }
    static QStringList read(QAccessibleInterface *part) {
        QStringList texts;
        for (const auto kind : {QAccessible::Name, QAccessible::Description, QAccessible::Value})
            texts += part->text(kind);
        if (auto *text = part->textInterface()) texts += text->text(0, text->characterCount());
        for (int i = 0; i < part->childCount(); ++i) texts += read(part->child(i));
        return texts;
    }
};

/// Holds key events back until a screen reader has had them, as Qt does. The copies have no time.
struct ScreenReaderFilter : QObject {
    bool eventFilter(QObject *receiver, QEvent *event) override {
        const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
        if (!isKey || !receiver->isWindowType()) return false;
        const auto &key = *static_cast<QKeyEvent *>(event);
        if (!key.timestamp()) return false;
        QCoreApplication::postEvent(receiver,
            new QKeyEvent(key.type(), key.key(), key.modifiers(), key.text(), key.isAutoRepeat()));
        return true;
    }
};
