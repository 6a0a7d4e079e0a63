/*
 * Answers requests about reading the screen, which come over one channel name from two instances
 * of the application, the main window and the overlay. Some methods are registered for both,
 * others for one with a refusal for the other. Handlers drive the recognizer, the overlay window
 * and the shortcuts, while new states and results go out through the event distributor. Flags
 * record whether the application itself is in charge or reading; they decide if a command is
 * carried out here or forwarded.
 */
#include "game_ocr_host_bridge.h"
#include "core/lazy_library.h"
#include "core/message.h"
#include "native/window_system.h"
#include "screens.h"

static const QString requests = "quelta/game-ocr";

static bool isPicture(const QVariantMap &arguments) {
    return arguments["bytes"].typeId() == QMetaType::QByteArray;
}

static QByteArray pictureIn(const QVariantMap &arguments) {
    if (!isPicture(arguments)) throw ChannelFailure("invalid_image");
    return arguments["bytes"].toByteArray();
}

static Task<QVariant> prepared(OcrService &reader) {
    co_await reader.prepare();
    co_return QVariant();
}

// The type must be exactly bool, because toBool() would also convert 1 or "true". A missing entry
// is an invalid QVariant and is refused as well.
static bool flagIn(
    const QVariantMap &arguments, const char *name, const char *refusal = "invalid_configuration") {
    if (arguments[name].typeId() != QMetaType::Bool) throw ChannelFailure(refusal);
    return arguments[name].toBool();
}

// events_ is constructed before ocr_ and overlay_, but its callback reads both through state(), so
// nothing may be published until all members exist.
GameOcrHostBridge::GameOcrHostBridge(
    HostChannels &app, OcrService &reader, Preferences &preferences)
    : app_(app),
      capturer_(
          [] { return resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")(); }),
      ocr_(capturer_, reader, preferences),
      profiles_(app, capturer_, reader) {
    app_.registerMethod(requests, "prepare", [&reader](auto &) { return prepared(reader); });
    registerMethods(app_);
    registerMethods(forOverlay_);
    registerSharedMethods();
    connect(&ocr_, &ScreenOcr::changed, this, [this] { events_.publishState(); });
    connect(&ocr_, &ScreenOcr::areaSelected, this, [this] { events_.clear(); });
    connect(&ocr_, &ScreenOcr::told, this, &GameOcrHostBridge::told);
    connect(&ocr_, &ScreenOcr::read, this,
        [this](const OcrResult &result) { events_.publishResult(result); });
    connect(&overlay_, &GameOverlay::changed, this, [this] { events_.publishState(); });
}

/// Closes the overlay first, since Qt ends the program with the last window.
void GameOcrHostBridge::endWith(const QWindow &mainWindow) {
    connect(&mainWindow, &QWindow::visibleChanged, this, [this](bool visible) {
        if (visible) return;
        // The application is told to stop only while it reads itself; ocr_ is stopped in either
        // case. Hiding an overlay that was never opened does nothing.
        if (isReadByApp()) events_.command("stop");
        ocr_.stop();
        overlay_.hide();
    });
}

/// Methods for all instances. "start" and "stop" are forwarded to the application while it controls
/// the recognition. These are all methods of the protocol, also those that nobody calls yet.
void GameOcrHostBridge::registerMethods(HostChannels &endpoint) {
    // The address tells which instance is served. The handlers outlive this call and so copy
    // `overlay`, whereas `answer` holds references and may only be used in here.
    const bool overlay = &endpoint == &forOverlay_;
    const auto answer = [&](const char *name, auto method) {
        endpoint.registerMethod(requests, name, method);
    };
    answer("status", [this](auto &) -> QVariant { return toEvent(state()); });
    answer("configure", [this](auto &look) { return events_.configure(look); });
    answer("start", [=, this](auto &arguments) -> QVariant {
        // While the application is in charge, the overlay's interval is neither checked nor used.
        // A "start" from the main window is always carried out here.
        if (!overlay || !isLeftToApp()) return start(arguments);
        events_.command("start");
        return toEvent(state());
    });
    answer("stop", [=, this](auto &) -> QVariant {
        // With only a profile active, a stop from the overlay is forwarded and also stops ocr_.
        // With live AI running it is just forwarded. Live AI that is enabled but not running gets
        // no command, and ocr_ stops here.
        if (overlay && (profileActive_ || liveAiRunning_)) events_.command("stop");
        if (!overlay || !liveAiRunning_) ocr_.stop();
        return toEvent(state());
    });
    answer("selectRegion", [this](auto &) { return selectRegion(); });
    answer("captureOnce", [this](auto &) { return events_.publishResult(ocr_.readOnce()); });
    answer("captureImage", [this](auto &) { return captureImage(); });
    answer("readImage", [this](auto &picture) { return readImage(picture); });
    answer("readHandwriting",
        [this](auto &picture) { return ocr_.readHandwriting(pictureIn(picture)); });
    answer("readQrImage", [this](auto &picture) { return ocr_.readQrCodes(pictureIn(picture)); });
    answer("requestPermission", [this](auto &) { return requestPermission(); });
    answer("showOverlay", [this](auto &) { return showOverlay(); });
    answer("hideOverlay", [this](auto &) -> QVariant {
        overlay_.hide();
        return toEvent(state());
    });
    answer("enableShortcuts", [this](auto &arguments) { return enableShortcuts(arguments); });
    answer("selectTerm", [this](auto &arguments) -> QVariant {
        events_.selectTerm(arguments);
        emit called();
        return {};
    });
}

/// Methods for only one of the instances.
void GameOcrHostBridge::registerSharedMethods() {
    const auto refuse = [](HostChannels &endpoint, const char *name, const char *code) {
        // Only the pointer `code` is copied into the handler, so it has to be a string literal or
        // live as long.
        endpoint.registerMethod(
            requests, name, [=](auto &) -> QVariant { throw ChannelFailure(code); });
    };
    const auto answer = [=, this](HostChannels &endpoint, const char *name, auto method) {
        endpoint.registerMethod(requests, name, method);
        if (&endpoint == &app_) refuse(forOverlay_, name, "main_endpoint_required");
        else refuse(app_, name, "overlay_endpoint_required");
    };
    answer(app_, "openSession", [this](auto &arguments) -> QVariant {
        ocr_.open(arguments["learner"].toString());
        return {};
    });
    answer(app_, "resetSession", [this](auto &) { return resetSession(); });
    answer(app_, "imageForSequence",
        [this](auto &arguments) { return events_.imageForSequence(arguments); });
    answer(app_, "publishVocabulary",
        [this](auto &vocabulary) { return events_.publishVocabulary(vocabulary); });
    answer(app_, "configureLiveAi", [this](auto &flags) { return configureLiveAi(flags); });
    answer(app_, "configureProfileCapture",
        [this](auto &flags) { return configureProfileCapture(flags); });
    answer(forOverlay_, "vocabularyAction",
        [this](auto &action) { return events_.forwardAction(action); });
    for (const char *ofProfiles :
        {"listProfileTargets", "captureProfileRegions", "recognizeProfileImage"})
        refuse(forOverlay_, ofProfiles, "main_endpoint_required");
}

QVariant GameOcrHostBridge::start(const Arguments &arguments) {
    static const QSet<int> numbers{QMetaType::Int, QMetaType::LongLong, QMetaType::Double};
    const QVariant interval = arguments["intervalMs"];
    const double ms = interval.toDouble();
    if (!numbers.contains(interval.typeId()) || ms != std::floor(ms) || ms < 750 || ms > 10'000)
        throw ChannelFailure("invalid_scan_interval");
    ocr_.start(std::chrono::milliseconds(int(ms)));
    return toEvent(state());
}

// Stops the recognition first and doesn't start it again. A ChannelFailure is answered as
// "capture_cancelled", whatever its own code, so the caller gets a message rather than an error.
Task<QVariant> GameOcrHostBridge::selectRegion() {
    ocr_.stop();
    try {
        const auto region = co_await ocr_.select(events_.look().locale);
        if (!region)
            co_return QVariantMap{
                {"status", "cancelled"}, {"text", ""}, {"code", "selection_cancelled"}};
        events_.publishState("screen");
        co_return QVariantMap{{"status", "ok"}, {"text", ""}, {"code", "region_selected"},
            {"region", toMessage(*region)}};
    } catch (const ChannelFailure &) {
        co_return toMessage(OcrResult{"capture_cancelled"}, "screen");
    }
}

Task<QVariant> GameOcrHostBridge::captureImage() {
    const QImage picture = co_await ocr_.capture();
    co_return co_await inBackground([picture] { return pngOf(picture); });
}

// Takes its arguments by value, since a coroutine may go on after the caller's map is gone. Unlike
// readHandwriting and readQrImage, it answers a wrong type with a result instead of throwing.
Task<QVariant> GameOcrHostBridge::readImage(Arguments picture) {
    if (!isPicture(picture)) co_return toMessage(OcrResult{"invalid_image"}, "screen");
    co_return co_await events_.publishResult(ocr_.readImage(pictureIn(picture)), "image");
}

QVariant GameOcrHostBridge::requestPermission() {
    if (ocr_.isRunning() || ocr_.isBusy() || profileRunning_) throw ChannelFailure("ocr_busy");
    events_.publishState();
    return events_.publishResult(
        {canCaptureScreens() ? "screen_permission_granted" : "screen_permission_denied"});
}

QVariant GameOcrHostBridge::showOverlay() {
    try {
        overlay_.show();
    } catch (const std::exception &) {
        unhandledFailure(std::current_exception());
        throw ChannelFailure("overlay_unavailable");
    }
    return toEvent(state());
}

QVariant GameOcrHostBridge::enableShortcuts(const Arguments &arguments) {
    const bool wanted = flagIn(arguments, "enabled", "invalid_shortcut_configuration");
    // Enabling twice keeps the present keys, and disabling destroys them. If openHotKeys yields
    // null, the pointer stays empty and state() still reports the shortcuts as off.
    if (!wanted) hotKeys_.reset();
    else if (!hotKeys_)
        hotKeys_.reset(resolveFunction<HotKeys *(const std::function<void(HotKeys::Key)> &)>(
            "system_screen", "openHotKeys")([this](HotKeys::Key key) { press(key).detach(); }));
    if (wanted && !hotKeys_) throw ChannelFailure("shortcut_unavailable");
    return events_.publishState();
}

/// Forwards shortcuts to the application while it controls the recognition.
Task<> GameOcrHostBridge::press(HotKeys::Key key) {
    const bool once = key == HotKeys::Once;
    if (once && !profileActive_ && ocr_.isBusy()) co_return;
    // A single reading is forwarded only for an active profile; with live AI alone it happens
    // here. The other key toggles: the application gets "stop" or "start" if it is in charge,
    // otherwise ocr_ is switched directly, at the shortest interval that start() accepts. A
    // shortcut has no caller to answer, so a refusal is published as a result.
    try {
        if (once && !profileActive_) co_await events_.publishResult(ocr_.readOnce());
        else if (isLeftToApp()) events_.command(once ? "once" : isReadByApp() ? "stop" : "start");
        else if (ocr_.isRunning()) ocr_.stop();
        else ocr_.start(std::chrono::milliseconds(750));
    } catch (const ChannelFailure &refusal) { events_.publishResult({refusal.what()}); }
}

QVariant GameOcrHostBridge::configureLiveAi(const Arguments &flags) {
    const bool enabled = flagIn(flags, "enabled"), running = flagIn(flags, "running");
    if (running && !enabled) throw ChannelFailure("invalid_configuration");
    // Only the change from idle to running counts as a new run, so repeating the same flags leaves
    // the generation alone. ocr_ is stopped so that both don't read at once.
    if (running && !liveAiRunning_) {
        if (ocr_.isRunning()) ocr_.stop();
        ++runsOfApp_;
    }
    liveAiEnabled_ = enabled;
    liveAiRunning_ = running;
    events_.publishState();
    return {};
}

QVariant GameOcrHostBridge::configureProfileCapture(const Arguments &flags) {
    const bool active = flagIn(flags, "active"), running = flagIn(flags, "running");
    if (running && !active) throw ChannelFailure("invalid_configuration");
    // Counts runs as for live AI, but leaves ocr_ as it is.
    if (running && !profileRunning_) ++runsOfApp_;
    profileActive_ = active;
    profileRunning_ = running;
    return events_.publishState();
}

QVariant GameOcrHostBridge::resetSession() {
    // The command must go out before the flags are cleared, as it depends on profileActive_.
    // liveAiEnabled_ is kept, so later commands may still be forwarded.
    if (profileActive_) events_.command("stop");
    liveAiRunning_ = profileActive_ = profileRunning_ = false;
    ocr_.stop();
    const int sequence = events_.clear();
    overlay_.hide();
    return sequence;
}

GameOcrState GameOcrHostBridge::state() const {
    // The generation is a sum: 3 from ocr_ and 2 runs of the application give 5. runsOfApp_ never
    // goes down, even in resetSession(). A missing game is reported only while ocr_ or live AI
    // runs, not for profile capture alone.
    return {.running = ocr_.isRunning() || isReadByApp(),
        .generation = ocr_.generation() + runsOfApp_,
        .busy = ocr_.isBusy(),
        .overlayVisible = overlay_.isVisible(),
        .shortcutsEnabled = hotKeys_ != nullptr,
        .locale = events_.look().locale,
        .theme = events_.look().theme,
        .screenPermissionGranted = canCaptureScreens(),
        .seesAllWindows = canCaptureAllWindows(),
        .gameMissing =
            !ocr_.isInterrupted() && (ocr_.isRunning() || liveAiRunning_) && ocr_.isGameMissing(),
        .textAppearing = ocr_.isTextAppearing(),
        .region = ocr_.region()};
}
