/*
 * Captures the selected area and keeps it on the game when its window moves or changes its size.
 * look() does the work on the capturer with copies of the selection, the game and the followed
 * area. capture() then stores what it returns, but only updates the selection if its game is still
 * the same. No view means that the window is gone, while a view with a null picture means that
 * nothing changed.
 */
#include "area_capture.h"

/// What is visible in the area, and the window of the game.
struct View {
    GameWindow game;
    QImage picture;  // null if it is the same as before
    ResizedArea area;
};

/// Returns nothing if the window is gone.
static std::optional<View> look(ScreenCapturer &capturer, const QRect &selected,
    const GameWindow &game, const QImage &before, ResizedArea area) {
    const bool isKnown = !game.program.isEmpty();
    std::optional<GameWindow> now = isKnown ? capturer.locate(game) : game;
    if (!now) return {};
    QRect pixels = selected;
    const QRect place = now->latestPlace;
    if (isKnown) {
        area.choose(selected.translated(-game.place.topLeft()), game.place.size(), game.content);
        if (area.isResized(place.size())) {
            // The area is found anew in a picture of the whole window, so this has to happen
            // before placeIn is asked for the pixels.
            const QImage window = capturer.captureGame(*now, place);
            if (window.isNull()) return {};
            area.follow(window);
            now->content = area.content();
        }
        pixels = area.placeIn(place.size()).translated(place.topLeft());
    }
    if (pixels.isEmpty()) return {};
    if (!before.isNull() && !capturer.hasChanged(pixels)) return View{*now, {}, area};
    const QImage picture = isKnown ? capturer.captureGame(*now, pixels) : capturer.capture(pixels);
    if (picture.isNull()) return {};
    if (isKnown) area.remember(picture);
    return View{*now, picture == before ? QImage() : picture, area};
}

Task<> AreaCapture::findGame() {
    const auto region = area_.region();
    if (!region) co_return;
    const QPoint middle = area_.pixels().center();
    const auto [game, isAreaEmpty] =
        co_await capturer_.run([middle, program = area_.game().program](ScreenCapturer &capturer) {
            return std::pair(capturer.gameAt(middle, program), !capturer.hasWindowAt(middle));
        });
    isAreaEmpty_ = isAreaEmpty;
    // Another area may have been selected during the wait, and this game wouldn't belong to it.
    if (!game.program.isEmpty() && area_.region() == region) area_.select(*region, game);
}

Task<QImage> AreaCapture::capture(QImage before) {
    if (area_.game().place.isEmpty()) co_await findGame();  // it was started after the selection
    if (!area_.region()) co_return QImage();
    // Without a picture to compare with, a window that reappears is captured even if it looks as
    // before.
    if (isGameMissing_) before = {};
    const GameWindow game = area_.game();
    const std::optional<View> seen = co_await capturer_.run(
        [=, selected = area_.pixels(), area = followed_](
            ScreenCapturer &capturer) { return look(capturer, selected, game, before, area); });
    if (seen) followed_ = seen->area;
    if (seen && area_.game() == game) area_.follow(seen->game);
    const bool wasMissing = std::exchange(isGameMissing_, !seen);
    if (wasMissing != isGameMissing_) emit changed();
    co_return seen ? seen->picture : QImage();
}
