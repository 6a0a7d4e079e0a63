/*
 * Recognizes text in a selected screen area, either repeatedly through `scanner_` or once, and in
 * images handed in as bytes. Single operations go through `runExclusively`, which lets one run at
 * a time, while `stop` cancels them as well as the scanner. Results of the screen area pass
 * through `check`, which may stop the recognition or replace the code. A lost area sets
 * `interrupted_`, and `resume` starts again once the area is back and nothing else is busy.
 */
#include "screen_ocr.h"
#include "core/lazy_library.h"
#include "core/picture.h"
#include "native/window_system.h"
#include "screens.h"

ScreenOcr::ScreenOcr(
    IdleReleasedWorker<ScreenCapturer> &capturer, OcrService &reader, Preferences &preferences)
    : capturer_(capturer), reader_(reader), area_(preferences) {
    connect(&scanner_, &AreaScanner::read, this,
        [this](const OcrResult &result) { emit read(check(result)); });
    connect(&scanner_, &AreaScanner::changed, this, &ScreenOcr::changed);
    connect(&selector_, &AreaSelector::told, this, &ScreenOcr::told);
    connect(&area_, &SelectedArea::found, this, &ScreenOcr::resume);
    connect(&capture_, &AreaCapture::changed, this, &ScreenOcr::changed);
    connect(&area_, &SelectedArea::lost, this, [this] {
        // Taken before `stop`, which clears both flags, and restored after it. An interrupted
        // recognition counts as running here, so a second loss keeps it waiting.
        const bool wasRunning = isRunning();
        stop();
        interrupted_ = wasRunning;
        emit changed();
        emit read({"region_display_changed"});
    });
}

/// Stops when the screen can't be captured.
OcrResult ScreenOcr::check(const OcrResult &result) {
    if (result.hasFailed() && running_) stop();
    return result.code == "no_text" && isBlind() ? OcrResult{"wayland"} : result;
}

/// Whether the area probably shows a window that can't be captured.
bool ScreenOcr::isBlind() const { return !canCaptureAllWindows() && capture_.isAreaEmpty(); }

/// Error code if the selected area is unusable, otherwise null.
const char *ScreenOcr::errorCode() const {
    return !area_.region()                     ? "region_display_changed"
        : !isWithinPixelBudget(area_.pixels()) ? "invalid_image"
        : !canCaptureScreens()                 ? "screen_permission_required"
                                               : nullptr;
}

void ScreenOcr::checkArea() const {
    if (busy_) throw ChannelFailure("ocr_busy");
    if (!area_.region()) throw ChannelFailure("region_required");
    if (const char *errorCode = this->errorCode()) throw ChannelFailure(errorCode);
}

void ScreenOcr::start(std::chrono::milliseconds interval) {
    if (running_) throw ChannelFailure("scanner_running");
    checkArea();
    running_ = true;
    interrupted_ = false;
    ++generation_;
    scanner_.start(interval_ = interval);
    emit changed();
}

/// Waits for the end of another operation, such as reading a picture.
void ScreenOcr::resume() {
    // `start` would throw for a busy or unusable area, so both are ruled out first. Otherwise the
    // flag stays set and a later call tries again.
    if (interrupted_ && !busy_ && !errorCode()) start(interval_);
    else emit changed();
}

void ScreenOcr::stop() {
    ++generation_;
    running_ = busy_ = interrupted_ = false;
    // Operations hold a token of the source that is replaced here, so those begun later aren't
    // affected by this stop.
    work_ = std::make_unique<ScopedStopSource>();
    scanner_.stop();
    selector_.cancel();
    emit changed();
}

void ScreenOcr::open(const QString &learner) {
    // Switched first, so that listeners of `changed` already see the new area. `stop` also clears
    // `interrupted_`, which belonged to the learner before.
    area_.open(learner);
    stop();
}

// Awaits the work twice: first to learn that it has ended, whether it failed or not, then to pass
// on its result or exception. In between, the busy state is cleared and an interrupted recognition
// continues.
template <class Begin>
std::invoke_result_t<Begin, std::stop_token> ScreenOcr::runExclusively(Begin begin) {
    if (busy_) throw ChannelFailure("ocr_busy");
    busy_ = true;
    emit changed();
    const std::stop_token end = work_->get_token();
    const auto work = begin(end);
    try {
        co_await work;
    } catch (const std::exception &) {}  // reported below
    // After a stop, `busy_` is left alone: `stop` has cleared it, and another operation may have
    // set it since.
    if (end.stop_requested()) throw ChannelFailure("ocr_cancelled");
    busy_ = false;
    resume();
    co_return co_await work;
}

Task<std::optional<GameOcrRegion>> ScreenOcr::select(QString language) {
    const bool hasWindows = canCaptureAllWindows() ||
        co_await capturer_.run(
            [](ScreenCapturer &capturer) { return !capturer.windows().isEmpty(); });
    if (!hasWindows) {
        emit read({"wayland"});
        co_return std::nullopt;
    }
    const auto area = co_await runExclusively([&](auto) { return selector_.choose(language); });
    const auto region = area ? std::optional(GameOcrRegion::of(*area)) : std::nullopt;
    if (!region || !region->isValid()) co_return std::nullopt;
    area_.select(*region);
    emit areaSelected();
    co_await capture_.findGame();
    if (isBlind()) emit read({"wayland"});
    co_return region;
}

Task<QImage> ScreenOcr::capture() {
    checkArea();
    reader_.prepare().detach();  // the next line may be gone soon
    const QImage picture = co_await runExclusively([&](auto) { return captureArea(); });
    if (isBlind()) throw ChannelFailure("wayland");
    co_return picture;
}

// Failures with a code pass unchanged, others are reported and become `capture_failed`.
Task<QImage> ScreenOcr::captureArea() {
    try {
        const QImage picture = co_await capture_.capture();
        if (picture.isNull()) throw ChannelFailure("game_missing");
        co_return picture;
    } catch (const ChannelFailure &) { throw; } catch (const std::exception &) {
        unhandledFailure(std::current_exception());
    }
    throw ChannelFailure("capture_failed");
}

Task<OcrResult> ScreenOcr::readOnce() {
    if (busy_) throw ChannelFailure("ocr_busy");
    if (!area_.isSelected()) throw ChannelFailure("region_required");
    // A lost area is returned as a result here, while `capture` throws for it.
    if (const char *errorCode = this->errorCode()) co_return check({errorCode});
    co_return check(co_await runExclusively([&](std::stop_token stop) { return readArea(stop); }));
}

// Turns failures of the capture into results, so that `check` gets to see them. A cancellation is
// still thrown by `runExclusively`.
Task<OcrResult> ScreenOcr::readArea(std::stop_token stop) {
    try {
        co_return co_await readGame(reader_, co_await captureArea(), stop);
    } catch (const ChannelFailure &failure) { co_return {failure.what()}; }
}

Task<OcrResult> ScreenOcr::readImage(QByteArray file) {
    co_return co_await runExclusively(
        [&](std::stop_token stop) { return readGame(reader_, file, stop); });
}

static QImage pictureOf(const QByteArray &file) {
    const QImage picture = decodePicture(file);
    if (picture.isNull()) throw ChannelFailure("invalid_image");
    return picture;
}

Task<QStringList> ScreenOcr::readHandwriting(QByteArray file) {
    const auto lines =
        co_await runExclusively([&](std::stop_token stop) { return readWriting(file, stop); });
    QStringList texts;
    // Rank 0 joins the best text of each line, rank n its alternative n - 1, or the best text if
    // there is none. With the lines "ab" (alternative "ah") and "cd" (none), rank 0 gives "ab" and
    // "cd", rank 1 "ah" and "cd", and ranks 2 to 4 repeat rank 0, so two texts remain.
    for (int rank = 0; rank < 5 && !lines.isEmpty(); ++rank) {
        QStringList text;
        for (const OcrLine &line : lines)
            text += rank ? line.others.value(rank - 1, line.text) : line.text;
        texts += text.join('\n');
    }
    texts.removeDuplicates();
    co_return texts;
}

Task<QList<OcrLine>> ScreenOcr::readWriting(QByteArray file, std::stop_token stop) {
    co_return co_await reader_.read(
        co_await inBackground([file] { return pictureOf(file); }), stop, OcrMode::Alternatives);
}

Task<QStringList> ScreenOcr::readQrCodes(QByteArray file) {
    co_return co_await runExclusively([&](auto) {
        return inBackground([file] {
            QStringList payloads;
            resolveFunction<void(const QImage &, QStringList &)>("qr_codes", "readQrCodes")(
                pictureOf(file), payloads);
            return payloads;
        });
    });
}
