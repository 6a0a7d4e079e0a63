#include "area_capture.h"
#include "screens.h"

Task<> AreaCapture::findGame() {
    const auto region = area_.region();
    if (!region) co_return;
    const QPoint middle = pixelsOf(region->rect()).center();
    const QString program =
        co_await camera_.run([middle](ScreenCapturer &camera) { return camera.programAt(middle); });
    if (!program.isEmpty() && area_.region() == region) area_.choose(*region, program);
}

Task<QImage> AreaCapture::capture(QImage before) {
    if (area_.program().isEmpty()) co_await findGame();  // it came after the choice
    const auto region = area_.region();
    if (!region) co_return QImage();
    if (isGameMissing_) before = {};
    const auto look = [=, pixels = pixelsOf(region->rect()), program = area_.program()](
                          ScreenCapturer &camera) -> std::optional<QImage> {
        if (!before.isNull() && !camera.hasDrawn(pixels)) return QImage();
        const QImage now = camera.capture(pixels, program);
        if (now.isNull()) return {};
        return now == before ? QImage() : now;
    };
    const std::optional<QImage> seen = co_await camera_.run(look);
    const bool wasMissing = std::exchange(isGameMissing_, !seen);
    if (wasMissing != isGameMissing_) emit changed();
    co_return seen.value_or(QImage());
}
