#pragma once
#include "core/app_engine.h"
#include "speech/read_aloud_player.h"
#include "ui.h"

/// Text for a button that reads it aloud.
class SpokenText : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER text NOTIFY changed FINAL)
    Q_PROPERTY(QString reading MEMBER reading NOTIFY changed FINAL)
    Q_PROPERTY(bool sentence MEMBER sentence NOTIFY changed FINAL)
    Q_PROPERTY(bool preparing READ preparing NOTIFY changed FINAL)
public:
    bool preparing() const { return preparing_; }
    void setPreparing(bool preparing) {
        preparing_ = preparing;
        emit changed();
    }
    QString text, reading;
    bool sentence = false;

signals:
    void changed();

private:
    bool preparing_ = false;  // before the playback starts
};

/// Reads texts aloud, and shows a notice on failure.
class ReadAloud : public QObject {
    Q_OBJECT
public:
    ReadAloud(ReadAloudPlayer &player, const Ui &ui) : player_(player), ui_(ui) {}
    Q_INVOKABLE void speak(SpokenText *spoken) { say(spoken).start(); }

private:
    Task<> say(QPointer<SpokenText> spoken);
    ReadAloudPlayer &player_;
    const Ui &ui_;
};

REGISTER_QML_SINGLETON(ReadAloud, ReadAloud)
