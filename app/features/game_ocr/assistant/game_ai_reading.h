#pragma once
#include "domain/game_ocr/text_change_detector.h"
#include "game_ai_ocr_recognizer.h"
#include "game_ocr_bridge.h"
#include "picture_change_detector.h"

/// Has the learner's assistant read the screen instead of this device: once, or again and again.
class GameAiReading : public QObject {
    Q_OBJECT
public:
    explicit GameAiReading(Session &session);
    /// The model and the key with which it reads, or nothing.
    QString reader() const;
    /// Whether the learner has a key for it and has agreed.
    bool isPossible() const { return !reader().isEmpty(); }
    bool isOn() const { return on_; }  // it reads when the learner starts the reading
    bool isRunning() const { return running_; }
    bool isReading() const { return asked_ != nullptr; }
    /// Why it didn't read, or nothing.
    QString code() const { return code_; }

    void setOn(bool on);
    void start();
    void stop();
    /// While the learner mends the text nothing is read.
    void hold(bool holding);
    /// Reads the area as it looks now, or the picture that was read last.
    void readOnce(bool fresh);
    /// Whether it reads better what the host has read by itself. That can only have been begun by a
    /// key.
    bool isToRead(const GameOcrResult &result) const;
    /// Gives the host's own text when it comes to nothing.
    Task<QString> readBetter(Run run, GameOcrResult result);
    /// Whether the picture of a result is the one that it read last.
    Task<bool> hasRead(int sequence);

signals:
    void changed();
    void read(const QString &text);

private:
    void check();
    Task<> watch(Run run);
    Task<> readOne(Run run, bool fresh);
    Task<QString> readHere();
    Task<QString> ask(QByteArray picture, bool hasAnswer = false);
    Task<QByteArray> picture(bool fresh);
    void fail(std::exception_ptr failure);
    void tell();

    Session &session_;
    GameOcrBridge &bridge_;
    GameAiOcrRecognizer assistant_;
    bool on_ = false, running_ = false, holding_ = false;
    bool hasAnswer_ = false;  // the host has read what is asked, though worse
    QString code_, reader_;
    QByteArray known_;  // the picture that was read last
    PictureChangeDetector news_;
    TextChangeDetector lines_;  // that the host reads
    LatestOnly runs_;
    std::unique_ptr<ScopedStopSource> asked_;
};
