#pragma once
#include <private/qguiapplication_p.h>
#include <QAccessible>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

/// Listens as long as it lives.
struct ScreenReader {
    ScreenReader() { accessibility()->setActive(true); }
    ~ScreenReader() { accessibility()->setActive(false); }
    static QPlatformAccessibility *accessibility() {
        return QGuiApplicationPrivate::platformIntegration()->accessibility();
    }

    /// All texts of a window or item, also those of invisible parts: not every program leaves them
    /// out.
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
