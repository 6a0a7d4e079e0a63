#pragma once
#include "capture_history.h"
#include "capture_profile.h"
#include "core/list_view_model.h"
#include "features/game_ocr/game_note.h"

class GameProfileController;
class Session;

/// A line of the history, with the text recognized by the language model.
struct CapturedLine {
    VALUE(CapturedLine)
    QML_VALUE_TYPE(capturedLine)
    FIELD(QString, id);
    FIELD(QString, label);
    FIELD(DateTime, at);
    FIELD(QString, text);
    FIELD(QString, aiText);
    FIELD(bool, hasPicture) = false;
};

struct GameProfileLinesState {
    VALUE(GameProfileLinesState)
    QML_VALUE_TYPE(gameProfileLinesState)
    FIELD(CaptureProfile, profile);
    FIELD(QList<GameProfileRun>, runs);  // the newest first
    FIELD(QString, runId);               // filter; empty for all
    FIELD(QString, regionId);
    FIELD(bool, clearable) = false;
    FIELD(bool, canAsk) = false;  // the language model
    FIELD(bool, isAsking) = false;
    FIELD(QString, code);
    Q_PROPERTY(int note READ note FINAL)
    int note() const { return profileNoteOf(code); }
};

/// The history of the active profile, the newest first.
class GameProfileLines : public PAGED_LIST(CapturedLine) {
    VIEW_MODEL(GameProfileLinesState)
public:
    GameProfileLines(GameProfileController &profiles, Session &session);

    Q_INVOKABLE void showRun(const QString &id);
    Q_INVOKABLE void showRegion(const QString &id);
    /// While the learner points at the lines, newer ones wait, since they would move them.
    Q_INVOKABLE void hold(bool pointing);
    Q_INVOKABLE void clear() { askToClear().detach(); }
    Q_INVOKABLE void showPicture(const QString &id) { openPicture(id).detach(); }
    Q_INVOKABLE void readAgain(const QString &id) { askToReadAgain(id).detach(); }
    /// Looks up the words of a line on the page below.
    Q_INVOKABLE void lookUp(const QString &id);
    /// Opens the assistant with a line and its context.
    Q_INVOKABLE void discuss(const QString &id);

private:
    Task<Page> fetch(int offset, int wanted) override;
    Task<> askToClear();
    Task<> openPicture(QString id);
    Task<> askToReadAgain(QString id);
    QString textOf(const OcrObservation &line) const;
    void take();
    GameProfileController &profiles_;
    Session &session_;
    std::optional<OcrObservation> waiting_;  // older than the lines that wait
};
