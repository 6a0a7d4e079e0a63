#pragma once
#include "core/scoped_stop_source.h"
#include "game_ai_ocr_recognizer.h"
#include "core/task.h"
#include <QElapsedTimer>
#include <QSet>

class AiSetup;

/// Translates the text of a game into Korean while it is enabled.
class GameTranslation : public QObject {
    Q_OBJECT
public:
    explicit GameTranslation(Session &session);
    bool isOn() const { return on_; }
    void setOn(bool on);
    /// Sets the text to translate.
    void follow(const QString &text);
    /// While a line appears letter by letter, or a language model still reads it, nothing is sent:
    /// each request costs the learner money. A line that is gone before the model has answered is
    /// translated as this device has read it.
    void setTextAppearing(bool appearing);
    void retry() { ask(true); }

    /// "loading", "ready", "error" or empty.
    QString status() const { return late_.isEmpty() ? status_ : "ready"; }
    QString text() const { return late_.isEmpty() ? korean_ : late_; }

signals:
    void changed();

private:
    void check();
    /// `wanted` by the learner, even during a rate limit.
    void ask(bool wanted = false);
    void cancel();
    void show(const char *status, const QString &korean = {});
    Task<> translateSoon(Run run);
    void send(const QString &text);
    Task<> translate(Run run, QString text, std::stop_token stop);

    const AiSetup &setup_;
    GameAiOcrRecognizer assistant_;
    bool on_ = false, isTextAppearing_ = false;
    bool isRejected_ = false;  // requests fail until the learner changes something
    QString text_, status_, korean_, translator_;
    QString late_;              // a translation that came after the next line, below its own line
    int sent_ = 0, shown_ = 0;  // numbers of the latest requests that were sent and shown
    QList<std::pair<QString, QString>> known_;  // cache of the latest translations
    LatestOnly questions_, requests_;
    QSet<QString> asked_;   // texts that are being translated
    QElapsedTimer stands_;  // since the text was new
    std::unique_ptr<ScopedStopSource> stop_ = std::make_unique<ScopedStopSource>();
};
