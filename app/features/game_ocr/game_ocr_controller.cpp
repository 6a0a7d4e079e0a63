/*
 * Keeps a window's scan state in step with the host and sends the window's requests. State events
 * set the flags, results set the text and the code, and `perform` marks a request with an interim
 * code until its outcome is known. They all write the one `code` field, so the latest writer
 * decides the note unless the game is missing.
 */
#include "game_ocr_controller.h"
#include "core/background.h"
#include "core/picture.h"

GameOcrController::GameOcrController(GameOcrBridge &bridge) : ViewModel(Ready), bridge_(bridge) {
    connect(&bridge, &GameOcrBridge::stateChanged, this, &GameOcrController::follow);
    connect(&bridge, &GameOcrBridge::read, this, &GameOcrController::take);
    // The bridge may have heard events before this object existed, so its stored ones are applied
    // once; a sequence of 0 means there is no result yet.
    follow(bridge.state);
    if (bridge.result.sequence) take(bridge.result);
}

void GameOcrController::follow(const GameOcrState &state) {
    change([&](auto &next) {
        next.running = state.running;
        next.hasRegion = state.region.has_value();
        next.overlayVisible = state.overlayVisible;
        next.readable = state.screenPermissionGranted;
        next.gameMissing = state.gameMissing;
        if (state.source) next.imported = false;
        // the original screen layout is back
        if (next.hasRegion && next.code == "region_display_changed") next.code = "ready";
    });
}

void GameOcrController::take(const GameOcrResult &result) {
    if (result.code == "screen_permission_granted") return note("permission_granted");
    change([&](auto &next) {
        next.imported = result.source == "image";
        if (result.status == "ok" || result.status == "empty") next.text = result.text;
        // The first match wins: an image with status "error" gives "image_unreadable", but
        // "japanese_unavailable" is kept even then, and a screen error keeps the host's code.
        next.code = result.status == "ok"                                  ? "recognized"
            : result.code == "japanese_unavailable"                        ? result.code
            : result.status == "error" && next.imported                    ? "image_unreadable"
            : result.status == "error" || result.code == "session_cleared" ? result.code
                                                                           : result.status;
    });
}

void GameOcrController::note(const QString &code) {
    change([&](auto &next) { next.code = code; });
}

Task<> GameOcrController::readFile(QUrl file) {
    // This is 16,777,216 bytes; a file of exactly that size still passes.
    const qsizetype largest = 16 << 20;
    const QByteArray bytes = co_await inBackground([file] { return contentsOf(file); });
    if (bytes.isEmpty() || bytes.size() > largest) co_return note("image_unreadable");
    co_await perform("readImage", {{"bytes", bytes}});
}

/// Ignores further requests while one is running. Results that arrived meanwhile take precedence
/// over its outcome.
Task<> GameOcrController::perform(QString method, QVariantMap arguments, QString meanwhile) {
    if (busy()) co_return;
    note(meanwhile);
    const auto failure = co_await failureOf(bridge_.ask(method, arguments));
    if (failure) {
        try {
            std::rethrow_exception(failure);
        } catch (const ChannelFailure &refusal) {
            note(refusal.what());
        } catch (const std::exception &) { note("native_error"); }
    } else if (state().code == "busy") {
        // Only an untouched interim code is reset; one that `take` has set meanwhile, such as
        // "recognized", stays.
        note("ready");
    }
}
