#include "area_capture.h"
#include "screens.h"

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
        const QRect pixels = selected.translated(capturer.movementOf(game));
        if (!before.isNull() && !capturer.hasChanged(pixels)) return QImage();
        const QImage now = capturer.capture(pixels, game.program);
        if (now.isNull()) return {};
        return now == before ? QImage() : now;
    };
    const std::optional<QImage> seen = co_await capturer_.run(look);
    const bool wasMissing = std::exchange(isGameMissing_, !seen);
    if (wasMissing != isGameMissing_) emit changed();
    co_return seen.value_or(QImage());
}
