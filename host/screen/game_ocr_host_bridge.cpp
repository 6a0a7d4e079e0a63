#include "game_ocr_host_bridge.h"
#include "core/late_library.h"
#include "native/game_ocr/game_term.h"
#include "native/message.h"
#include "native/picture.h"
#include "screens.h"
#include <QBuffer>
#include <QGuiApplication>

static const QString requests = "quelta/game-ocr", events = "quelta/game-ocr/events";

/// Its own programs show themselves to nobody.
static bool isWayland() { return qEnvironmentVariableIsSet("WAYLAND_DISPLAY"); }

static Task<QVariant> answerOf(QObject &, QVariant answer) { co_return answer; }

/// As an assistant takes it.
static QByteArray pngOf(const QImage &picture) {
    const int longest = 2048;
    const bool large = std::max(picture.width(), picture.height()) > longest;
    QBuffer file;
    (large ? picture.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation) : picture).save(&file, "PNG");
    return file.data();
}

GameOcrHostBridge::GameOcrHostBridge(HostChannels &app, TextRecognition &reader, Preferences &preferences)
    : app_(app), reader_(reader), area_(preferences), camera_([] { return functionOf<ScreenCamera *()>("x11_screen", "openScreen")(); }) {
    serve(app_, false);
    serveMain();
    serve(forOverlay_, true);
    forOverlay_.serve(requests, "vocabularyAction", [this](const Arguments &action) { return answerOf(*this, passOn(action)); });
    connect(&scanner_, &RegionScanner::read, this, [this](const GameReading &reading) { tellReading(reading, "screen"); });
    connect(&scanner_, &RegionScanner::failed, this, [this] { stop(); tellResult("error", "capture_failed"); });
    connect(&overlay_, &GameOverlay::changed, this, [this] { tellState(); });
    connect(&area_, &ChosenArea::found, this, [this] { tellState(); });
    connect(&area_, &ChosenArea::lost, this, [this] {
        stop();
        tellResult("error", "region_display_changed");
    });
}

/// What every instance may ask for. The overlay's "start" and "stop" go to the application while that reads by itself.
void GameOcrHostBridge::serve(HostChannels &endpoint, bool overlay) {
    const auto answer = [&](const char *name, std::function<QVariant(const Arguments &)> method) {
        endpoint.serve(requests, name, [=, this](const Arguments &arguments) { return answerOf(*this, method(arguments)); });
    };
    answer("status", [this](auto &) { return toEvent(state()); });
    answer("configure", [this](auto &look) { return configure(look); });
    answer("start", [=, this](auto &arguments) -> QVariant {
        if (!overlay || !isLeftToApp()) return start(arguments);
        command("start");
        return toEvent(state());
    });
    answer("stop", [=, this](auto &) -> QVariant {
        if (overlay && isReadByApp()) command("stop");
        else stop();
        return toEvent(state());
    });
    answer("requestPermission", [this](auto &) {
        tellState();
        return state().screenPermissionGranted ? tellResult("ok", "screen_permission_granted") : tellResult("permission_required", "screen_permission_denied");
    });
    answer("showOverlay", [this](auto &) { overlay_.show(); return toEvent(state()); });
    answer("hideOverlay", [this](auto &) { overlay_.hide(); return toEvent(state()); });
    answer("enableShortcuts", [this](auto &arguments) { return enableShortcuts(arguments); });
    answer("selectTerm", [this](auto &arguments) { return selectTerm(arguments); });
    endpoint.serve(requests, "selectRegion", [this](auto) { return selectRegion(); });
    endpoint.serve(requests, "captureImage", [this](auto) { return captureImage(); });
    endpoint.serve(requests, "captureOnce", [this](auto) { return captureOnce(); });
    const auto readFile = [&](const char *name, auto method) {
        endpoint.serve(requests, name, [=, this](const Arguments &arguments) { return (this->*method)(arguments["bytes"].toByteArray()); });
    };
    readFile("readImage", &GameOcrHostBridge::readImage);
    readFile("readQrImage", &GameOcrHostBridge::readQrImage);
    readFile("readHandwriting", &GameOcrHostBridge::readHandwriting);
    endpoint.tellNewListeners(events, [this] {
        QList<QVariantMap> standing{toEvent(state()), toEvent(look_)};
        if (latest_.sequence) standing += toEvent(latest_);
        if (vocabulary_) standing += toEvent(*vocabulary_);
        return standing;
    });
}

void GameOcrHostBridge::serveMain() {
    const auto answer = [&](const char *name, std::function<QVariant(const Arguments &)> method) {
        app_.serve(requests, name, [=, this](const Arguments &arguments) { return answerOf(*this, method(arguments)); });
        forOverlay_.serve(requests, name, [](auto) -> Task<QVariant> { throw ChannelFailure("main_endpoint_required"); });
    };
    answer("resetSession", [this](auto &) { return resetSession(); });
    answer("imageForSequence", [this](auto &arguments) { return imageForSequence(arguments); });
    answer("publishVocabulary", [this](auto &vocabulary) { return publishVocabulary(vocabulary); });
    answer("configureLiveAi", [this](auto &flags) { return configureLiveAi(flags); });
    answer("configureProfileCapture", [this](auto &flags) { return configureProfileCapture(flags); });
}

QVariant GameOcrHostBridge::configure(const Arguments &look) {
    const auto given = fromMessage<GameOcrLook>(look);
    if (!given) throw ChannelFailure("invalid_configuration");
    look_ = *given;
    tell(toEvent(look_));
    return tellState();
}

QVariant GameOcrHostBridge::start(const Arguments &arguments) {
    const double interval = arguments["intervalMs"].toDouble();
    if (interval != int(interval) || interval < 750 || interval > 10'000) throw ChannelFailure("invalid_scan_interval");
    if (running_) throw ChannelFailure("scanner_running");
    const QRect area = usableArea();
    running_ = true;
    ++generation_;
    scanner_.start(pixelsOf(area), std::chrono::milliseconds(int(interval)));
    return tellState();
}

void GameOcrHostBridge::stop() {
    ++generation_;
    running_ = busy_ = false;
    scanner_.stop();
    selector_.cancel();
    tellState();
}

/// The area to be read, if all is ready for it.
QRect GameOcrHostBridge::usableArea() const {
    if (busy_) throw ChannelFailure("ocr_busy");
    const auto region = area_.region();
    if (!region) throw ChannelFailure("region_required");
    if (!isWithinPixelBudget(region->rect())) throw ChannelFailure("invalid_image");
    if (!state().screenPermissionGranted) throw ChannelFailure("screen_permission_required");
    return region->rect();
}

/// Works with one picture, or on the choice of the area. Whoever stops the reading stops this too.
template <class T>
Task<T> GameOcrHostBridge::alone(Task<T> work) {
    const int generation = generation_;
    busy_ = true;
    tellState();
    std::optional<T> result;
    std::exception_ptr failure;
    try {
        result = co_await work;
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    if (generation != generation_) throw ChannelFailure("ocr_cancelled");
    busy_ = false;
    tellState();
    if (failure) std::rethrow_exception(failure);
    co_return *result;
}

Task<QVariant> GameOcrHostBridge::selectRegion() {
    stop();
    vocabulary_.reset();
    tellResult("empty", "session_cleared");
    const auto area = co_await alone(selector_.choose(look_.locale));
    const auto chosen = area ? std::optional(GameOcrRegion::of(*area)) : std::nullopt;
    if (!chosen || !chosen->isSound()) co_return QVariantMap{{"status", "cancelled"}, {"text", ""}, {"code", "selection_cancelled"}};
    area_.choose(*chosen);
    tellState("screen");
    const QPoint middle = pixelsOf(*area).center();
    if (isWayland() && !co_await camera_.has([middle](ScreenCamera &camera) { return camera.sees(middle); })) tellResult("error", "wayland");
    co_return QVariantMap{{"status", "ok"}, {"text", ""}, {"code", "region_selected"}, {"region", toMessage(*chosen)}};
}

Task<QVariant> GameOcrHostBridge::captureImage() {
    const QRect pixels = pixelsOf(usableArea());
    co_return co_await alone(camera_.has([pixels](ScreenCamera &camera) { return pngOf(camera.capture(pixels)); }));
}

Task<QVariant> GameOcrHostBridge::captureOnce() {
    const QRect pixels = pixelsOf(usableArea());
    const QImage picture = co_await alone(camera_.has([pixels](ScreenCamera &camera) { return camera.capture(pixels); }));
    co_return tellReading(co_await alone(readGame(reader_, picture)), "screen");
}

Task<QVariant> GameOcrHostBridge::readImage(QByteArray file) {
    if (busy_) throw ChannelFailure("ocr_busy");
    const QImage picture = co_await alone(inBackground([file] { return decodePicture(file); }));
    if (picture.isNull()) co_return tellResult("error", "invalid_image", "image");
    co_return tellReading(co_await alone(readGame(reader_, picture)), "image");
}

Task<QVariant> GameOcrHostBridge::readQrImage(QByteArray file) {
    if (busy_) throw ChannelFailure("ocr_busy");
    co_return co_await alone(inBackground([file] {
        const QImage picture = decodePicture(file);
        if (picture.isNull()) throw ChannelFailure("invalid_image");
        QStringList payloads;
        functionOf<void(const QImage &, QStringList &)>("qr_codes", "readQrCodes")(picture, payloads);
        return payloads;
    }));
}

Task<QVariant> GameOcrHostBridge::readHandwriting(QByteArray file) {
    if (busy_) throw ChannelFailure("ocr_busy");
    const QImage picture = co_await alone(inBackground([file] { return decodePicture(file); }));
    if (picture.isNull()) throw ChannelFailure("invalid_image");
    QStringList lines;
    for (const ReadLine &line : co_await alone(reader_.read(picture))) lines += line.text;
    co_return lines.isEmpty() ? lines : QStringList{lines.join('\n')};  // the reader knows no second best
}

QVariant GameOcrHostBridge::resetSession() {
    if (profileActive_) command("stop");
    liveAiRunning_ = profileActive_ = profileRunning_ = false;
    stop();
    vocabulary_.reset();
    const QVariant cleared = tellResult("empty", "session_cleared");
    overlay_.hide();
    return cleared.toMap()["sequence"];
}

QVariant GameOcrHostBridge::imageForSequence(const Arguments &arguments) const {
    if (latestPicture_.isNull()) throw ChannelFailure("ocr_image_unavailable");
    if (arguments["sequence"] != latest_.sequence) throw ChannelFailure("ocr_image_stale");
    return pngOf(latestPicture_);
}

QVariant GameOcrHostBridge::publishVocabulary(const Arguments &vocabulary) {
    vocabulary_ = fromEvent<GameVocabularySnapshot>(vocabulary);
    if (!vocabulary_) throw ChannelFailure("invalid_vocabulary");
    tell(vocabulary);
    return {};
}

/// A word may still be kept when newer text has come: who plays presses slower than the game talks.
QVariant GameOcrHostBridge::passOn(const Arguments &action) {
    const auto given = fromMessage<GameWordAction>(action);
    if (!given) throw ChannelFailure("invalid_vocabulary_action");
    const bool current = vocabulary_ && vocabulary_->sequence == given->sequence && vocabulary_->revision == given->revision;
    if (!current && given->action != "add") throw ChannelFailure("vocabulary_stale");
    if (!app_.isHeard(events)) throw ChannelFailure("main_endpoint_unavailable");
    app_.tell(events, toEvent(*given));
    return {};
}

QVariant GameOcrHostBridge::configureLiveAi(const Arguments &flags) {
    const bool enabled = flags["enabled"].toBool(), running = flags["running"].toBool();
    if (running && !enabled) throw ChannelFailure("invalid_configuration");
    if (running && !liveAiRunning_) {
        if (running_) stop();
        ++generation_;
    }
    liveAiEnabled_ = enabled;
    liveAiRunning_ = running;
    tellState();
    return {};
}

QVariant GameOcrHostBridge::configureProfileCapture(const Arguments &flags) {
    const bool active = flags["active"].toBool(), running = flags["running"].toBool();
    if (running && !active) throw ChannelFailure("invalid_configuration");
    if (running && !profileRunning_) ++generation_;
    profileActive_ = active;
    profileRunning_ = running;
    return tellState();
}

QVariant GameOcrHostBridge::selectTerm(const Arguments &arguments) {
    const QString term = normalizeGameTerm(arguments["term"].toString());
    if (!validGameTerm(term)) throw ChannelFailure("invalid_term");
    emit called();
    tell(toEvent(GameOcrTerm{term}));
    return {};
}

QVariant GameOcrHostBridge::enableShortcuts(const Arguments &arguments) {
    if (arguments["enabled"].typeId() != QMetaType::Bool) throw ChannelFailure("invalid_shortcut_configuration");
    const bool wanted = arguments["enabled"].toBool();
    if (!wanted) hotKeys_.reset();
    else if (!hotKeys_) hotKeys_.reset(functionOf<HotKeys *(const std::function<void(HotKeys::Key)> &)>("x11_screen", "openHotKeys")([this](HotKeys::Key key) { press(key); }));
    if (wanted && !hotKeys_) throw ChannelFailure("shortcut_unavailable");
    return tellState();
}

/// While the application reads by itself, the keys are its own.
void GameOcrHostBridge::press(HotKeys::Key key) {
    if (busy_) return;
    try {
        if (key == HotKeys::Once && profileActive_) command("once");
        else if (key == HotKeys::Once) usableArea(), captureOnce().start();
        else if (isLeftToApp()) command(isReadByApp() ? "stop" : "start");
        else if (running_) stop();
        else start({{"intervalMs", 750}});
    } catch (const ChannelFailure &refusal) {
        tellResult("error", refusal.what());
    }
}

GameOcrState GameOcrHostBridge::state() const {
    return {.running = running_ || isReadByApp(), .generation = generation_, .busy = busy_, .overlayVisible = overlay_.isVisible(), .shortcutsEnabled = hotKeys_ != nullptr, .locale = look_.locale,
            .theme = look_.theme, .screenPermissionGranted = QGuiApplication::platformName() == "xcb", .seesAllWindows = !isWayland(), .region = area_.region()};
}

void GameOcrHostBridge::tell(const QVariantMap &event) {
    for (HostChannels *endpoint : {&app_, &forOverlay_}) endpoint->tell(events, event);
}

QVariant GameOcrHostBridge::tellState(std::optional<QString> source) {
    GameOcrState now = state();
    now.source = source;
    tell(toEvent(now));
    return toEvent(now);
}

QVariant GameOcrHostBridge::tellResult(const char *status, const char *code, const QString &source, const GameReading &reading) {
    latest_ = {status, reading.text(), code, latest_.sequence + 1, source};
    latestPicture_ = reading.picture;
    tell(toEvent(latest_));
    return toMessage(latest_);
}

QVariant GameOcrHostBridge::tellReading(const GameReading &reading, const QString &source) {
    const qsizetype longest = 10'000;
    if (reading.text().size() > longest) return tellResult("error", "ocr_text_too_long", source);
    return reading.text().isEmpty() ? tellResult("empty", "no_text", source, reading) : tellResult("ok", "recognized", source, reading);
}

void GameOcrHostBridge::command(const char *action) { app_.tell(events, toEvent(GameProfileCommand{action})); }
