#include "selected_area.h"
#include "screens.h"
#include <QGuiApplication>
#include <QScreen>

// x, y, width, height, screen layout and game
static const QString key = "gameOcr.captureRegion.v1";

SelectedArea::SelectedArea(Preferences &preferences) : preferences_(preferences) {
    if (const QStringList kept = preferences.list(key); kept.size() >= 5) {
        region_ = {.x = kept[0].toInt(),
            .y = kept[1].toInt(),
            .width = kept[2].toInt(),
            .height = kept[3].toInt()};
        screenLayout_ = kept[4];
        program_ = kept.value(5);
    }
    const auto follow = [this](const QScreen *screen) {
        connect(screen, &QScreen::geometryChanged, this, &SelectedArea::check);
        connect(screen, &QScreen::logicalDotsPerInchChanged, this, &SelectedArea::check);
        check();
    };
    for (const QScreen *screen : QGuiApplication::screens()) follow(screen);
    connect(qGuiApp, &QGuiApplication::screenAdded, this, follow);
    connect(
        qGuiApp, &QGuiApplication::screenRemoved, this, &SelectedArea::check, Qt::QueuedConnection);
}

void SelectedArea::select(const GameOcrRegion &region, const QString &program) {
    region_ = region;
    screenLayout_ = displaySignature(region.rect());
    program_ = program;
    isValid_ = true;
    preferences_
        .setList(key,
            {QString::number(region.x), QString::number(region.y), QString::number(region.width),
                QString::number(region.height), screenLayout_, program})
        .start();
}

std::optional<GameOcrRegion> SelectedArea::region() const {
    return region_ && displaySignature(region_->rect()) == screenLayout_ ? region_ : std::nullopt;
}

void SelectedArea::check() {
    const bool isValid = region().has_value();
    if (isValid == std::exchange(isValid_, isValid)) return;
    if (isValid) emit found();
    else emit lost();
}
