#pragma once
#include "core/app_engine.h"
#include "core/scoped_stop_source.h"
#include "speech/read_aloud_player.h"
#include "ui.h"

/// Text for a button that reads it aloud. The playback stops when the text changes or is destroyed.
class SpokenText : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER text NOTIFY changed FINAL)
    Q_PROPERTY(QString reading MEMBER reading NOTIFY changed FINAL)
    Q_PROPERTY(bool sentence MEMBER sentence NOTIFY changed FINAL)
    Q_PROPERTY(bool preparing READ preparing NOTIFY preparingChanged FINAL)
public:
    SpokenText() {
        connect(this, &SpokenText::changed, this, [this] { playing_.reset(); });
    }
    /// Starts a playback, which ends with this token.
    std::stop_token start() {
        playing_ = std::make_unique<ScopedStopSource>();
        return playing_->get_token();
    }
    bool preparing() const { return preparing_; }
    void setPreparing(bool preparing) {
        preparing_ = preparing;
        emit preparingChanged();
    }
    QString text, reading;
    bool sentence = false;

signals:
    void changed();
    void preparingChanged();

private:
    bool preparing_ = false;  // before the playback starts
    std::unique_ptr<ScopedStopSource> playing_;
};

/// Reads texts aloud, and shows a notice on failure.
class ReadAloud : public QObject {
    Q_OBJECT
public:
    ReadAloud(ReadAloudPlayer &player, const Ui &ui) : player_(player), ui_(ui) {}
    Q_INVOKABLE void speak(SpokenText *spoken) { say(spoken).detach(); }

private:
    Task<> say(QPointer<SpokenText> spoken);
    ReadAloudPlayer &player_;
    const Ui &ui_;
};

REGISTER_QML_SINGLETON(ReadAloud, ReadAloud)
