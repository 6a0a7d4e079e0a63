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

Task<> AreaCapture::findGame() {
    const auto region = area_.region();
    if (!region) co_return;
    const QPoint middle = pixelsOf(region->rect()).center();
    const GameWindow game =
        co_await capturer_.run([middle, program = area_.game().program](ScreenCapturer &capturer) {
            return capturer.gameAt(middle, program);
        });
    if (!game.program.isEmpty() && area_.region() == region) area_.select(*region, game);
}

Task<QImage> AreaCapture::capture(QImage before) {
    if (area_.game().place.isEmpty()) co_await findGame();  // it was started after the selection
    const auto region = area_.region();
    if (!region) co_return QImage();
    if (isGameMissing_) before = {};
    const auto look = [=, selected = pixelsOf(region->rect()), game = area_.game()](
                          ScreenCapturer &capturer) -> std::optional<QImage> {
        const bool isKnown = !game.program.isEmpty();
        const QRect place = isKnown ? capturer.placeOf(game) : selected;
        if (place.isEmpty()) return {};
        const QRect pixels = isKnown ? followed(selected, game.place, place) : selected;
        if (pixels.isEmpty()) return {};
        if (!before.isNull() && !capturer.hasChanged(pixels)) return QImage();
        const QImage now = isKnown ? capturer.captureGame(game, pixels) : capturer.capture(pixels);
        if (now.isNull()) return {};
        return now == before ? QImage() : now;
    };
    const std::optional<QImage> seen = co_await capturer_.run(look);
    const bool wasMissing = std::exchange(isGameMissing_, !seen);
    if (wasMissing != isGameMissing_) emit changed();
    co_return seen.value_or(QImage());
}
