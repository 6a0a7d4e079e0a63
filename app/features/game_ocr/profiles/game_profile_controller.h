#pragma once
#include "core/view_model.h"
#include "game_note.h"
#include "region_reading.h"

class GameVocabularyController;

/// What a region says, and what the assistant read there.
struct CapturedText {
    VALUE(CapturedText)
    QML_VALUE_TYPE(capturedText)
    FIELD(QString, regionId);
    FIELD(QString, label);
    FIELD(QString, text);
    FIELD(QString, aiText);
    FIELD(bool, isRead) = false;
    FIELD(bool, isKnown) = false;  // it said the same another time
};

struct GameProfileState {
    VALUE(GameProfileState)
    QML_VALUE_TYPE(gameProfileState)
    FIELD(bool, loading) = true;
    FIELD(QString, code);  // why nothing is read, or kept
    Q_PROPERTY(int note READ note FINAL)
    int note() const { return profileNoteOf(code); }
    FIELD(QList<CaptureProfile>, profiles);
    FIELD(QString, activeId);  // empty while a part of the screen is read
    FIELD(QString, name);
    FIELD(bool, running) = false;
    // of all regions, once one is read. They stay while a game says nothing
    FIELD(QList<CapturedText>, results);

    // The assistant
    FIELD(bool, isAsking) = false;
    FIELD(bool, asksByItself) = false;  // about some region, and how it went until now
    FIELD(int, requested) = 0;
    FIELD(int, completed) = 0;
    FIELD(int, skipped) = 0;
};

/// The learner's profiles. The chosen one tells how a game is read, and keeps what it says.
class GameProfileController : public ViewModel {
    VIEW_MODEL(GameProfileState)
public:
    explicit GameProfileController(Session &session);

    bool isActive() const { return active_.has_value(); }
    const std::optional<CaptureProfile> &active() const { return active_; }
    const CaptureHistory &history() const { return log_.history(); }
    GameProfileBridge &host() { return host_; }
    void tellHost() { host_.configure(isActive(), reading_.isRunning()); }

    Q_INVOKABLE void select(const QString &id);
    Q_INVOKABLE void start() { begin("live"); }
    /// Reads all regions a single time.
    void readOnce() { begin("once"); }
    Q_INVOKABLE void stop() { reading_.stop(); }
    /// Opens the editor, for a new profile without an `id`.
    Q_INVOKABLE void edit(const QString &id = {});
    Q_INVOKABLE void showHistory();
    /// Has the assistant read how a region looks now, if the learner agrees to send it.
    Q_INVOKABLE void readWithAssistant(const QString &regionId) {
        askAbout(choices_.running(), regionId).start();
    }
    /// All regions, without a question: the learner has the assistant read anyway.
    Q_INVOKABLE void readNow() {
        if (active_ && !assistant_.isAsking()) reading_.askAbout(active_->regions);
    }

    // Each gives the code of what went wrong, or nothing.
    Task<QString> save(CaptureProfile profile);
    Task<QString> remove(QString id);
    Task<QString> clearHistory();

    Task<QByteArray> imageOf(const OcrObservation &line) { return log_.pictureOf(line); }
    /// Has the assistant read the picture of an earlier line.
    void readAgain(const OcrObservation &line) { readPicture(choices_.running(), line).start(); }

    bool canAsk() const;

signals:
    /// A line has come, or what the assistant made of one.
    void recorded();

private:
    Task<> open();
    Task<> activate(Run run, QString id);
    void begin(const QString &mode);
    Task<> askAbout(Run run, QString regionId);
    Task<> readPicture(Run run, OcrObservation line);
    QList<CapturedText> results() const;
    void tell();

    Session &session_;
    // where this device keeps which profile was chosen
    const QString remembered_;
    QList<CaptureProfile> profiles_;
    std::optional<CaptureProfile> active_;
    QString code_;
    // what belongs to a profile ends when another one is chosen
    LatestOnly choices_;

    GameProfileBridge host_;
    CaptureLog log_;
    RegionAssistant assistant_;
    RegionReading reading_;
};
