/*
 * Keeps one selected area with its game in memory and in the preferences, under a key for each
 * learner. `select` saves at once, while `follow` leaves it to a timer, so pending changes are
 * written before the learner changes or the object goes. `region` decides whether the area is
 * usable on the present screens, and `check` compares that with `isValid_` when they change, to
 * emit `lost` or `found`.
 */
#include "selected_area.h"
#include "core/json/codec.h"
#include "screens.h"
#include <QGuiApplication>
#include <QScreen>

// Earlier versions had one area for all learners of a device.
static const QString keyOfDevice = "gameOcr.captureRegion.v1";

/// Earlier versions stored a list: x, y, width, height, screen layout, game, x, y, width, height
/// and title of its window, the latest ones, and x, y, width and height of its content and of the
/// area in pixels. The earliest ones lacked the end.
static std::optional<StoredArea> areaIn(const QStringList &kept) {
    // The first five entries are required. For later ones that are missing, `value` gives an empty
    // string, which becomes 0, so their rectangles are empty.
    if (kept.size() < 5) return std::nullopt;
    const auto regionAt = [&](int first) -> GameOcrRegion {
        const auto number = [&](int place) { return kept.value(first + place).toInt(); };
        return {.x = number(0), .y = number(1), .width = number(2), .height = number(3)};
    };
    StoredArea area{.region = regionAt(0), .screenLayout = kept[4], .program = kept.value(5)};
    // without a title, it was the place of the frame
    if (kept.size() > 10) area.title = kept[10], area.place = regionAt(6);
    const bool hasLatest = kept.size() > 15;
    area.latestTitle = hasLatest ? kept[15] : area.title;
    area.latestPlace = hasLatest ? regionAt(11) : area.place;
    area.content = regionAt(16);
    // Without stored pixels, they are calculated for the present screens.
    area.pixels = kept.size() > 20 ? regionAt(20) : GameOcrRegion::of(pixelsOf(area.region.rect()));
    return area;
}

// Text that isn't valid JSON makes it try the older list under the same key.
static std::optional<StoredArea> storedArea(const Preferences &preferences, const QString &key) {
    try {
        if (const auto kept = preferences.text(key)) return decode<StoredArea>(parseJson(*kept));
    } catch (const JsonError &) { return areaIn(preferences.list(key)); }
    return std::nullopt;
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
    // Queued, so that the check runs after Qt has finished with the signal.
    connect(
        qGuiApp, &QGuiApplication::screenRemoved, this, &SelectedArea::check, Qt::QueuedConnection);
}

SelectedArea::~SelectedArea() {
    if (saveTimer_.isActive()) save();
}

void SelectedArea::open(const QString &learner) {
    // Written while `key_` still belongs to the learner before.
    if (saveTimer_.isActive()) save();
    saveTimer_.stop();
    key_ = keyOfDevice + ':' + learner;
    if (const auto kept = preferences_.text(keyOfDevice))
        preferences_.change({{key_, *kept}, {keyOfDevice, std::nullopt}}).detach();
    load();
    // Set directly, so that signing in emits neither `lost` nor `found`.
    isValid_ = region().has_value();
}

void SelectedArea::load() {
    region_.reset();
    game_ = {};
    const auto kept = storedArea(preferences_, key_);
    if (!kept) return;
    region_ = kept->region;
    pixels_ = kept->pixels.rect();
    screenLayout_ = kept->screenLayout;
    game_ = {.program = kept->program,
        .title = kept->title,
        .place = kept->place.rect(),
        .latestTitle = kept->latestTitle,
        .latestPlace = kept->latestPlace.rect(),
        .content = kept->content.rect()};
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
    // A running timer isn't restarted, otherwise a title that changes all the time would postpone
    // saving for ever.
    if (!saveTimer_.isActive()) saveTimer_.start();
}

// Needs an area in `region_`, which it dereferences.
void SelectedArea::save() {
    const StoredArea area{.region = *region_,
        .pixels = GameOcrRegion::of(pixels_),
        .screenLayout = screenLayout_,
        .program = game_.program,
        .title = game_.title,
        .place = GameOcrRegion::of(game_.place),
        .latestTitle = game_.latestTitle,
        .latestPlace = GameOcrRegion::of(game_.latestPlace),
        .content = GameOcrRegion::of(game_.content)};
    preferences_.setText(key_, jsonText(encode(area))).detach();
}

std::optional<GameOcrRegion> SelectedArea::region() const {
    const bool followsGame = !game_.program.isEmpty() && !game_.place.isEmpty();
    return region_ && (followsGame || displaySignature(region_->rect()) == screenLayout_)
        ? region_
        : std::nullopt;
}

void SelectedArea::check() {
    const bool isValid = region().has_value();
    // Stores the new state and compares it with the old one, so that several signals for one
    // change of the screens emit only once.
    if (isValid == std::exchange(isValid_, isValid)) return;
    if (isValid) emit found();
    else emit lost();
}
