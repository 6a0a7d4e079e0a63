#include "area_capture.h"
#include "screens.h"

Task<> AreaCapture::findGame() {
    const auto region = area_.region();
    if (!region) co_return;
    const QPoint middle = pixelsOf(region->rect()).center();
    const QString program = co_await capturer_.run(
        [middle](ScreenCapturer &capturer) { return capturer.programAt(middle); });
    if (!program.isEmpty() && area_.region() == region) area_.select(*region, program);
}

Task<QImage> AreaCapture::capture(QImage before) {
    if (area_.program().isEmpty()) co_await findGame();  // the game was started after the selection
    const auto region = area_.region();
    if (!region) co_return QImage();
    if (isGameMissing_) before = {};
    const auto look = [=, pixels = pixelsOf(region->rect()), program = area_.program()](
                          ScreenCapturer &capturer) -> std::optional<QImage> {
        if (!before.isNull() && !capturer.hasChanged(pixels)) return QImage();
        const QImage now = capturer.capture(pixels, program);
        if (now.isNull()) return {};
        return now == before ? QImage() : now;
    };
    const std::optional<QImage> seen = co_await capturer_.run(look);
    const bool wasMissing = std::exchange(isGameMissing_, !seen);
    if (wasMissing != isGameMissing_) emit changed();
    co_return seen.value_or(QImage());
}
