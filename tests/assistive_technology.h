#pragma once
#include <private/qguiapplication_p.h>
#include <QAccessible>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

/// Enables accessibility while it exists.
struct ScreenReader {
    ScreenReader() { accessibility()->setActive(true); }
    ~ScreenReader() { accessibility()->setActive(false); }
    static QPlatformAccessibility *accessibility() {
        return QGuiApplicationPrivate::platformIntegration()->accessibility();
    }

    /// All accessible texts of a window or item. Includes invisible items, since some screen
    /// readers read them too.
    QString read(QObject &object) const {
        return read(QAccessible::queryAccessibleInterface(&object)).join('\n');
    }

private:
    static QStringList read(QAccessibleInterface *part) {
        QStringList texts;
        for (const auto kind : {QAccessible::Name, QAccessible::Description, QAccessible::Value})
            texts += part->text(kind);
        if (auto *text = part->textInterface()) texts += text->text(0, text->characterCount());
        for (int i = 0; i < part->childCount(); ++i) texts += read(part->child(i));
        return texts;
    }
};
