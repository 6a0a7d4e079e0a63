#pragma once
#include <QGuiApplication>
#include <QJsonArray>
#include <QJsonObject>
#include <qpa/qplatformnativeinterface.h>

struct TestScreen {
    const char *name;
    int x, y, width, height;
    double scale = 1;
};

/// Changes the screen layout.
inline void arrange(const QList<TestScreen> &screens) {
    QJsonArray list;
    for (const auto &[name, x, y, width, height, scale] : screens)
        list += QJsonObject{{"name", name}, {"x", x}, {"y", y}, {"width", width},
            {"height", height}, {"logicalDpi", 96 * scale}, {"logicalBaseDpi", 96}, {"dpr", 1}};
    auto *platform = QGuiApplication::platformNativeInterface();
    const auto set = reinterpret_cast<void (*)(const QJsonObject &, QPlatformNativeInterface *)>(
        platform->nativeResourceForIntegration("setConfiguration"));
    set({{"synchronousWindowSystemEvents", true}, {"screens", list}}, platform);
    QCoreApplication::processEvents();
}
