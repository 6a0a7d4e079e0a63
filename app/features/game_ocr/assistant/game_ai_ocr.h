#pragma once
#include "domain/game_ocr/filled_page.h"
#include "domain/game_ocr/picture_change_detector.h"
#include "domain/game_ocr/text_change_detector.h"
#include "features/game_ocr/game_ocr_bridge.h"
#include "game_ai_ocr_recognizer.h"
#include <QCache>

class AiSetup;

/// Text recognition by the learner's language model instead of this device, once or continuously.
class GameAiOcr : public QObject {
    Q_OBJECT
public:
    explicit GameAiOcr(Session &session);
    bool isOn() const { return on_; }  // used instead of the host when the learner starts reading
    bool isRunning() const { return running_; }
    bool isRecognizing() const { return asked_ != nullptr; }
    /// The last error code, or empty.
    QString code() const { return code_; }

    void setOn(bool on);
    void start();
    void stop();
    /// Pauses while the learner edits the text.
    void hold(bool holding);
    /// Recognizes the current screen area, or the previous image if not `fresh`.
    void readOnce(bool fresh);
    /// Whether to recognize the text again that the host has read on its own, as after a shortcut.
    bool isToRead(const GameOcrResult &result) const;
    /// Returns the host's text on failure.
    Task<QString> readBetter(Run run, GameOcrResult result);
    /// Whether the image of a result is the one that was recognized last.
    Task<bool> hasRead(int sequence);

signals:
    void changed();
    void read(const QString &text);
    /// Whether a better text may follow soon.
    void textAppearing(bool appearing);

private:
    void check();
    Task<> watch(Run run);
    Task<> readOne(Run run, bool fresh);
    Task<> look(Run run, QByteArray now, bool isFirst);
    Task<> readLocally();
    Task<> readNew(Run run, QByteArray picture, QImage asked);
    Task<QString> ask(QByteArray picture, bool hasAnswer = false);
    Task<QByteArray> picture(bool fresh);
    void readAnew();
    void report(const std::exception &failure);
    void fail(std::exception_ptr failure);
    void publishState();

    const AiSetup &setup_;
    GameOcrBridge &bridge_;
    GameAiOcrRecognizer assistant_;
    bool on_ = false, running_ = false, holding_ = false;
    bool hasAnswer_ = false;  // there is already a result of the host
    QString code_, reader_;
    QByteArray known_;                        // the last recognized image
    QCache<QByteArray, QString> answers_{8};  // by image: a blinking sign alternates between two
    QImage seen_;                             // what the game shows
    QImage answered_;                         // the image of the shown text of the model
    QString answer_;
    PictureChangeDetector news_;
    QImage readHere_;           // the last image that the host has read
    QString textHere_, heard_;  // its text, and the last one that was new
    TextChangeDetector lines_;  // detects new lines in the host's results
    FilledPage page_;           // finds what is new in both texts
    int looks_ = 0;             // since the host's text was new
    LatestOnly runs_;
    std::unique_ptr<ScopedStopSource> asked_;
};
