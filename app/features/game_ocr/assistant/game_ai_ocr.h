#pragma once
#include "core/scoped_stop_source.h"
#include "domain/game_ocr/line_follower.h"
#include "domain/game_ocr/picture_change_detector.h"
#include "features/game_ocr/game_ocr_bridge.h"
#include "features/game_ocr/profiles/game_profile_bridge.h"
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
    Task<> readLocally(Run run, QByteArray now);
    Task<> readNew(Run run, QByteArray picture, QImage asked);
    /// Reads the current `line` of an image.
    Task<QString> ask(QByteArray picture, QByteArray line, bool hasAnswer = false);
    Task<QByteArray> picture(bool fresh);
    void readAnew();
    void report(const std::exception &failure);
    void fail(std::exception_ptr failure);
    void publishState();

    const AiSetup &setup_;
    GameOcrBridge &bridge_;
    GameProfileBridge host_{bridge_};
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
    QImage readHere_;     // the last image that the host has read
    LineFollower lines_;  // finds new lines in the host's results
    QString heard_;       // the last one
    int looks_ = 0;       // since the host's text was new
    LatestOnly runs_;
    std::unique_ptr<ScopedStopSource> asked_;
};
