#pragma once
#include "core/view_model.h"
#include "game_note.h"
#include "game_ocr_bridge.h"

struct GameScanState {
    VALUE(GameScanState)
    QML_VALUE_TYPE(gameScanState)
    FIELD(bool, running) = false;
    FIELD(bool, hasRegion) = false;
    FIELD(bool, overlayVisible) = false;
    FIELD(bool, readable) = true;   // whether this desktop allows capturing the screen
    FIELD(bool, imported) = false;  // the last result comes from an image file
    FIELD(bool, gameMissing) = false;
    FIELD(QString, text);
    FIELD(QString, code) = "ready";  // code of the last request or result
    Q_PROPERTY(int note READ note FINAL)
    GameNote::Value note() const { return gameMissing ? GameNote::GameMissing : noteOf(code); }
};

/// State and commands of the text recognition for a window.
class GameOcrController : public ViewModel {
    VIEW_MODEL(GameScanState)
public:
    explicit GameOcrController(GameOcrBridge &bridge);
    Q_INVOKABLE void start() { perform("start", {{"intervalMs", 750}}).detach(); }
    Q_INVOKABLE void stop() { perform("stop").detach(); }
    /// The learner works meanwhile, not the host.
    Q_INVOKABLE void selectRegion() { perform("selectRegion", {}, "ready").detach(); }
    Q_INVOKABLE void showOverlay(bool shown) {
        perform(shown ? "showOverlay" : "hideOverlay").detach();
    }
    Q_INVOKABLE void reset() { perform("resetSession").detach(); }
    Q_INVOKABLE void readImage(const QUrl &file) { readFile(file).detach(); }
    void note(const QString &code);

private:
    Task<> perform(QString method, QVariantMap arguments = {}, QString meanwhile = "busy");
    Task<> readFile(QUrl file);
    void follow(const GameOcrState &state);
    void take(const GameOcrResult &result);
    GameOcrBridge &bridge_;
};
