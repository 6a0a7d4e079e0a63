#pragma once
#include "config/settings.h"
#include "core/view_model.h"
#include "ui.h"

class ReadAloudPlayer;

/// A voice that the learner may choose.
struct VoiceOption {
    VALUE(VoiceOption)
    QML_ANONYMOUS
    FIELD(QString, id);
    FIELD(QString, name);
    FIELD(bool, enhanced);
};

struct ReadAloudSettingsState {
    VALUE(ReadAloudSettingsState)
    QML_VALUE_TYPE(readAloudSettingsState)
    FIELD(bool, choosesVoice);             // of meanings: there is more than one for this language
    FIELD(QString, voice);                 // empty: the most natural one
    FIELD(QList<VoiceOption>, voices);
    FIELD(int, sessionWordCount);
    FIELD(int, wordRepeats);
    FIELD(int, meaningRepeats);
    FIELD(int, exampleRepeats);
    FIELD(double, speechRate);
    FIELD(double, gapSeconds);
};

/// Who reads meanings aloud, and how a listen session goes. Each choice holds at once.
class ReadAloudSettings : public ViewModel {
    VIEW_MODEL(ReadAloudSettingsState)
public:
    ReadAloudSettings(Settings &settings, ReadAloudPlayer &player, const Ui &ui);
    /// Chooses a voice by its `id` and lets it introduce itself.
    Q_INVOKABLE void chooseVoice(const QString &id) { introduce(id).start(); }
    Q_INVOKABLE void setSessionWordCount(int words) { listen_.sessionWordCount.set(words).start(); }
    Q_INVOKABLE void setWordRepeats(int times) { listen_.wordRepeats.set(times).start(); }
    Q_INVOKABLE void setMeaningRepeats(int times) { listen_.meaningRepeats.set(times).start(); }
    Q_INVOKABLE void setExampleRepeats(int times) { listen_.exampleRepeats.set(times).start(); }
    Q_INVOKABLE void setSpeechRate(double rate) { listen_.speechRate.set(rate).start(); }
    Q_INVOKABLE void setGapSeconds(double seconds) { listen_.gapSeconds.set(seconds).start(); }

private:
    void read();
    Task<> findVoices();
    Task<> introduce(QString id);

    Settings &settings_;
    ListenSettings &listen_;
    ReadAloudPlayer &player_;
    const Ui &ui_;
    QList<TtsVoice> voices_;
};
