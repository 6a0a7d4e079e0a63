/*
 * Relates an area in Qt's logical coordinates to the one screen that contains it entirely, to get
 * a text that changes with the layout and the area's place in physical pixels.
 */
#include "screens.h"
#include <QGuiApplication>
#include <QScreen>

static const QScreen *screenOf(const QRect &area) {
    const auto screens = QGuiApplication::screens();
    const auto found = std::ranges::find_if(
        screens, [&](const QScreen *screen) { return screen->geometry().contains(area); });
    return found == screens.end() ? nullptr : *found;
}

QString displaySignature(const QRect &area) {
    const QScreen *screen = screenOf(area);
    if (!screen) return {};
    const QRect at = screen->geometry();
    return QString("%1:(%2, %3, %4, %5):%6")
        .arg(screen->name())
        .arg(at.x())
        .arg(at.y())
        .arg(at.width())
        .arg(at.height())
        .arg(screen->devicePixelRatio());
}

QRect pixelsOf(const QRect &area) {
    const QScreen *screen = screenOf(area);
    if (!screen) return area;
    const QPoint corner = screen->geometry().topLeft();  // the corner in physical pixels
    const double finer = screen->devicePixelRatio();
    // On a screen at (1920, 0) with a ratio of 2, the area (2020, 50, 300, 100) becomes (2120,
    // 100, 600, 200). Fractions are rounded outwards.
    return QRectF(corner + QPointF(area.topLeft() - corner) * finer, QSizeF(area.size()) * finer)
        .toAlignedRect();
}

bool isWithinPixelBudget(const QRect &pixels) {
    // Multiplied as `double`, since the product may exceed an `int`. 8000 by 5000 just fits.
    return double(pixels.width()) * pixels.height() <= 40'000'000;
}
