#pragma once
#include "core/background.h"
#include "core/view_model.h"
#include "game_ai_ocr_recognizer.h"
#include "game_ocr_bridge.h"
#include "game_profile_store.h"
#include "native/game_ocr/text_news.h"
#include <QCache>

class GameVocabularyController;
QString profileCodeOf(std::exception_ptr failure);

/// What a region says, and what the assistant read there.
struct CapturedText {
    VALUE(CapturedText)
    QML_ANONYMOUS
    FIELD(QString, regionId);
    FIELD(QString, label);
    FIELD(QString, text);
    FIELD(QString, aiText);
    FIELD(bool, isKnown) = false;                  // it was read before
};

struct GameProfileState {
    VALUE(GameProfileState)
    QML_VALUE_TYPE(gameProfileState)
    FIELD(bool, loading) = true;
    FIELD(QString, code);                          // why nothing is read, or kept
    FIELD(QList<CaptureProfile>, profiles);
    FIELD(QString, activeId);                      // empty while a part of the screen is read
    FIELD(QString, name);
    FIELD(bool, running) = false;
    FIELD(bool, isAsking) = false;                 // the assistant
    FIELD(QList<CapturedText>, results);
};

/// Reads the regions of the chosen profile while a game is played, and keeps what they say.
class GameProfileController : public ViewModel {
    VIEW_MODEL(GameProfileState)
public:
    explicit GameProfileController(Session &session);
    ~GameProfileController() override;

    bool isActive() const { return active_.has_value(); }
    const std::optional<CaptureProfile> &active() const { return active_; }
    const GameProfileHistory &history() const { return history_; }

    Q_INVOKABLE void select(const QString &id);
    Q_INVOKABLE void start() { begin("live"); }
    /// Reads all regions a single time.
    void readOnce() { begin("once"); }
    Q_INVOKABLE void stop();
    /// Opens the editor, for a new profile without an `id`.
    Q_INVOKABLE void edit(const QString &id = {});
    Q_INVOKABLE void showHistory();
    /// Has the assistant read how a region looks now, if the learner agrees to send it.
    Q_INVOKABLE void readWithAssistant(const QString &regionId) { askAbout(choices_.running(), regionId).start(); }
    /// All regions, without a question: the learner has the assistant read anyway.
    Q_INVOKABLE void readNow() { readAll(choices_.running()).start(); }

    // Each gives the code of what went wrong, or nothing.
    Task<QString> save(CaptureProfile profile);
    Task<QString> remove(QString id);
    Task<QString> clearHistory();

    Task<QList<GameProfileTarget>> targets();
    /// How a window or a screen looks now.
    Task<QImage> preview(GameProfileTarget target);
    Task<QByteArray> imageOf(OcrObservation line);
    /// Has the assistant read the picture of an earlier line.
    void readAgain(const OcrObservation &line) { readPicture(choices_.running(), line).start(); }

    bool canAsk() const;
    bool seesAllWindows() const { return bridge_.state.seesAllWindows; }

signals:
    /// A line has come, or what the assistant made of one.
    void recorded();

private:
    struct Region {
        QString key, waiting;                      // the pixels that were read last, and those that have yet to rest
        QString text;
        TextNews news;
    };

    template <class Work> auto onDisk(Work work) { return inBackground([store = store_, work] { return work(*store); }, disk_); }
    Task<> open();
    void begin(const QString &mode);
    Task<> activate(Run run, QString id);
    Task<> read(Run run);
    Task<> look(Run run);
    Task<bool> listen(Run run, CaptureRegion region, GameProfileFrame frame, QString batch);
    Task<QString> textIn(CaptureRegion region, GameProfileFrame frame);
    Task<bool> listenWithAssistant(Run run, CaptureRegion region, GameProfileFrame frame, QString batch);
    Task<QList<GameProfileFrame>> capture(Run run, QList<CaptureRegion> regions, bool all);
    Task<OcrObservation> observe(Run run, CaptureRegion region, GameProfileFrame frame, QString batch, QString text, QString source);
    Task<> append(QString run, Json record);
    Task<> close(QString run);
    Task<QString> ask(Run run, OcrObservation about, QByteArray picture, bool automatic);
    Task<> askAbout(Run run, QString regionId);
    Task<> readAll(Run run);
    Task<> readRegion(Run run, CaptureRegion region);
    Task<> readPicture(Run run, OcrObservation line);
    void end(const QString &code);
    void publishTexts();
    void tell();

    Session &session_;
    GameOcrBridge &bridge_;
    GameVocabularyController &vocabulary_;
    GameAiOcrRecognizer assistant_;
    const QString remembered_;                     // where this device keeps which profile was chosen

    QList<CaptureProfile> profiles_;
    std::optional<CaptureProfile> active_;
    GameProfileHistory history_;
    bool loading_ = true, readable_ = false;       // the history
    QString code_, aiCode_;

    Latest choices_;                               // what belongs to a profile ends when another one is chosen
    Latest runs_;
    bool running_ = false, byAssistant_ = false;
    QString runId_, mode_, targetId_;
    std::map<QString, Region> regions_;
    QMap<QString, OcrObservation> results_;
    QCache<QString, QString> texts_{64};           // a sign that blinks makes two pictures in turn
    std::unique_ptr<StopAtEnd> asked_;

    const std::shared_ptr<GameProfileStore> store_;
    QThreadPool disk_;                             // last: it finishes its work before the store closes
};
