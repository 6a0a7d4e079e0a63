#pragma once
#include "core/view_model.h"
#include "features/game_ocr/game_note.h"
#include "region_ocr.h"

class GameVocabularyController;

/// Text of a region, recognized locally and by the language model.
struct CapturedText {
    VALUE(CapturedText)
    QML_VALUE_TYPE(capturedText)
    FIELD(QString, regionId);
    FIELD(QString, label);
    FIELD(QString, text);
    FIELD(QString, aiText);
    FIELD(bool, isRead) = false;
    FIELD(bool, isKnown) = false;  // not the first occurrence of the text
};

struct GameProfileState {
    VALUE(GameProfileState)
    QML_VALUE_TYPE(gameProfileState)
    FIELD(bool, loading) = true;
    FIELD(QString, code);  // error code
    Q_PROPERTY(int note READ note FINAL)
    GameNote::Value note() const { return profileNoteOf(code); }
    FIELD(QList<CaptureProfile>, profiles);
    FIELD(QString, activeId);  // empty if a screen area is used instead of a profile
    FIELD(QString, name);
    FIELD(bool, running) = false;
    // For all regions, once one has a result. Kept while the game shows no text.
    FIELD(QList<CapturedText>, results);

    // Language model
    FIELD(bool, isAsking) = false;
    // whether any region uses it automatically; followed by its statistics
    FIELD(bool, asksByItself) = false;
    FIELD(int, requested) = 0;
    FIELD(int, completed) = 0;
    FIELD(int, skipped) = 0;
};

/// The game profiles. The active one controls the recognition and records its results.
class GameProfileController : public ViewModel {
    VIEW_MODEL(GameProfileState)
public:
    explicit GameProfileController(Session &session);

    bool isActive() const { return active_.has_value(); }
    const std::optional<CaptureProfile> &active() const { return active_; }
    const CaptureHistory &history() const { return log_.history(); }
    GameProfileBridge &host() { return host_; }
    void notifyHost() { host_.configure(isActive(), ocr_.isRunning()); }

    Q_INVOKABLE void select(const QString &id);
    Q_INVOKABLE void start() { begin(CaptureMode::live); }
    /// Recognizes all regions once.
    void readOnce() { begin(CaptureMode::once); }
    Q_INVOKABLE void stop() { ocr_.stop(); }
    /// Opens the editor. Without an `id` for a new profile.
    Q_INVOKABLE void edit(const QString &id = {});
    Q_INVOKABLE void showHistory();
    /// Recognizes a region with the language model, after confirmation.
    Q_INVOKABLE void readWithAssistant(const QString &regionId) {
        askToRead(choices_.running(), regionId).detach();
    }
    /// Recognizes all regions without confirmation, since the language model is enabled already.
    Q_INVOKABLE void readNow() {
        if (active_ && !assistant_.isAsking()) ocr_.readWithAssistant(active_->regions);
    }

    // Return an error code, or empty.
    Task<QString> save(CaptureProfile profile);
    Task<QString> remove(QString id);
    Task<QString> clearHistory();
    /// Sends the image of an earlier line to the language model.
    Task<QString> readAgain(OcrObservation line) { return readPicture(choices_.running(), line); }

    Task<QByteArray> imageOf(const OcrObservation &line) { return log_.pictureOf(line); }

    bool canAsk() const;

signals:
    /// A line or a result of the language model was recorded.
    void recorded();

private:
    Task<> open();
    Task<> activate(Run run, QString id);
    void begin(CaptureMode mode);
    Task<> askToRead(Run run, QString regionId);
    Task<QString> readPicture(Run run, OcrObservation line);
    QList<CapturedText> results() const;
    void publishState();

    Session &session_;
    // preference key of the active profile
    const QString remembered_;
    QList<CaptureProfile> profiles_;
    std::optional<CaptureProfile> active_;
    QString code_;
    // cancels operations on the previous profile
    LatestOnly choices_;

    GameProfileBridge host_;
    CaptureLog log_;
    RegionAssistant assistant_;
    RegionOcr ocr_;
};
