/*
 * Keeps the chosen region together with a signature of how the screens were arranged, and offers
 * it only while that signature still matches. Changes of the screens lead to check(), which
 * compares the result with `isThere_` and signals just the transitions.
 */
#include "chosen_area.h"
#include "screens.h"
#include <QGuiApplication>
#include <QScreen>

// x, y, width, height, how the screens were arranged, and the game
static const QString key = "gameOcr.captureRegion.v1";

ChosenArea::ChosenArea(Preferences &preferences) : preferences_(preferences) {
    // Needs the first five entries. The game may be missing, and value(5) is empty then.
    if (const QStringList kept = preferences.list(key); kept.size() >= 5) {
        region_ = {.x = kept[0].toInt(),
            .y = kept[1].toInt(),
            .width = kept[2].toInt(),
            .height = kept[3].toInt()};
        arrangement_ = kept[4];
        program_ = kept.value(5);
    }
    const auto follow = [this](const QScreen *screen) {
        connect(screen, &QScreen::geometryChanged, this, &ChosenArea::check);
        connect(screen, &QScreen::logicalDotsPerInchChanged, this, &ChosenArea::check);
        check();
    };
    for (const QScreen *screen : QGuiApplication::screens()) follow(screen);
    connect(qGuiApp, &QGuiApplication::screenAdded, this, follow);
    // Queued, so that the signature is computed after Qt has finished removing the screen.
    connect(
        qGuiApp, &QGuiApplication::screenRemoved, this, &ChosenArea::check, Qt::QueuedConnection);
}

void ChosenArea::choose(const GameOcrRegion &region, const QString &program) {
    region_ = region;
    arrangement_ = displaySignature(region.rect());
    program_ = program;
    // Set here, so that the next check doesn't announce as found what was just chosen.
    isThere_ = true;
    preferences_
        .setList(key,
            {QString::number(region.x), QString::number(region.y), QString::number(region.width),
                QString::number(region.height), arrangement_, program})
        .start();
}

std::optional<GameOcrRegion> ChosenArea::region() const {
    return region_ && displaySignature(region_->rect()) == arrangement_ ? region_ : std::nullopt;
}

void ChosenArea::check() {
    const bool isThere = region().has_value();
    if (isThere == std::exchange(isThere_, isThere)) return;
    if (isThere) emit found();
    else emit lost();
}
