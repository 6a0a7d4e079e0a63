#include "area_capture.h"
#include "screens.h"

/// An area in a window that was moved or resized since.
static QRect followed(const QRect &area, const QRect &before, const QRect &now) {
    const double across = double(now.width()) / before.width(),
                 down = double(now.height()) / before.height();
    const QPoint corner = area.topLeft() - before.topLeft();
    const QRect place(now.x() + qRound(corner.x() * across), now.y() + qRound(corner.y() * down),
        qRound(area.width() * across), qRound(area.height() * down));
    return place & now;
}

/// What is visible in the area, and the window of the game.
struct View {
    GameWindow game;
    QImage picture;  // null if it is the same as before
};

/// Returns nothing if the window is gone.
static std::optional<View> look(
    ScreenCapturer &capturer, const QRect &selected, const GameWindow &game, const QImage &before) {
    const bool isKnown = !game.program.isEmpty();
    const std::optional<GameWindow> now = isKnown ? capturer.locate(game) : game;
    if (!now) return {};
    const QRect pixels = isKnown ? followed(selected, game.place, now->latestPlace) : selected;
    if (pixels.isEmpty()) return {};
    if (!before.isNull() && !capturer.hasChanged(pixels)) return View{*now, {}};
    const QImage picture = isKnown ? capturer.captureGame(*now, pixels) : capturer.capture(pixels);
    if (picture.isNull()) return {};
    return View{*now, picture == before ? QImage() : picture};
}

Task<> AreaCapture::findGame() {
    const auto region = area_.region();
    if (!region) co_return;
    const QPoint middle = pixelsOf(region->rect()).center();
    const auto [game, isAreaEmpty] =
        co_await capturer_.run([middle, program = area_.game().program](ScreenCapturer &capturer) {
            return std::pair(capturer.gameAt(middle, program), !capturer.hasWindowAt(middle));
        });
    isAreaEmpty_ = isAreaEmpty;
    if (!game.program.isEmpty() && area_.region() == region) area_.select(*region, game);
}

Task<QImage> AreaCapture::capture(QImage before) {
    if (area_.game().place.isEmpty()) co_await findGame();  // it was started after the selection
    const auto region = area_.region();
    if (!region) co_return QImage();
    if (isGameMissing_) before = {};
    const GameWindow game = area_.game();
    const std::optional<View> seen =
        co_await capturer_.run([=, selected = pixelsOf(region->rect())](ScreenCapturer &capturer) {
            return look(capturer, selected, game, before);
        });
    if (seen && area_.game() == game) area_.follow(seen->game);
    const bool wasMissing = std::exchange(isGameMissing_, !seen);
    if (wasMissing != isGameMissing_) emit changed();
    co_return seen ? seen->picture : QImage();
}
