#include "selected_area.h"
#include "screens.h"
#include <QGuiApplication>
#include <QScreen>

// Earlier versions had one area for all learners of a device.
static const QString keyOfDevice = "gameOcr.captureRegion.v1";

static QRect rectOf(const QStringList &numbers) {
    return {numbers.value(0).toInt(), numbers.value(1).toInt(), numbers.value(2).toInt(),
        numbers.value(3).toInt()};
}

static QStringList numbersOf(const QRect &rect) {
    return {QString::number(rect.x()), QString::number(rect.y()), QString::number(rect.width()),
        QString::number(rect.height())};
}

SelectedArea::SelectedArea(Preferences &preferences)
    : preferences_(preferences), key_(keyOfDevice) {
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

SelectedArea::~SelectedArea() {
    if (saveTimer_.isActive()) save();
}

void SelectedArea::open(const QString &learner) {
    if (saveTimer_.isActive()) save();
    saveTimer_.stop();
    key_ = keyOfDevice + ':' + learner;
    if (const auto kept = preferences_.text(keyOfDevice))
        preferences_.change({{key_, *kept}, {keyOfDevice, std::nullopt}}).detach();
    load();
    isValid_ = region().has_value();
}

/// Reads x, y, width, height, screen layout, game, x, y, width, height and title of its window, the
/// latest ones, and x, y, width and height of its content and of the area in pixels.
void SelectedArea::load() {
    const QStringList kept = preferences_.list(key_);
    region_.reset();
    game_ = {};
    if (kept.size() < 5) return;
    region_ = GameOcrRegion::of(rectOf(kept));
    screenLayout_ = kept[4];
    game_.program = kept.value(5);
    // previous versions stored no title, and the place of the frame
    if (kept.size() > 10) game_.title = kept[10], game_.place = rectOf(kept.mid(6));
    const bool hasLatest = kept.size() > 15;
    game_.latestTitle = hasLatest ? kept[15] : game_.title;
    game_.latestPlace = hasLatest ? rectOf(kept.mid(11)) : game_.place;
    game_.content = rectOf(kept.mid(16));
    pixels_ = kept.size() > 20 ? rectOf(kept.mid(20)) : pixelsOf(region_->rect());
}

void SelectedArea::select(const GameOcrRegion &region, const GameWindow &game) {
    region_ = region;
    pixels_ = pixelsOf(region.rect());
    screenLayout_ = displaySignature(region.rect());
    game_ = game;
    isValid_ = true;
    save();
}

void SelectedArea::follow(const GameWindow &game) {
    if (game == game_) return;
    game_ = game;
    if (!saveTimer_.isActive()) saveTimer_.start();
}

void SelectedArea::save() {
    preferences_
        .setList(key_,
            numbersOf(region_->rect()) + QStringList{screenLayout_, game_.program} +
                numbersOf(game_.place) + QStringList{game_.title} + numbersOf(game_.latestPlace) +
                QStringList{game_.latestTitle} + numbersOf(game_.content) + numbersOf(pixels_))
        .detach();
}

std::optional<GameOcrRegion> SelectedArea::region() const {
    const bool followsGame = !game_.program.isEmpty() && !game_.place.isEmpty();
    return region_ && (followsGame || displaySignature(region_->rect()) == screenLayout_)
        ? region_
        : std::nullopt;
}

void SelectedArea::check() {
    const bool isValid = region().has_value();
    if (isValid == std::exchange(isValid_, isValid)) return;
    if (isValid) emit found();
    else emit lost();
}
