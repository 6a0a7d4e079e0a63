#pragma once
#include "config/settings.h"
#include "core/view_model.h"
#include "voice_pack_model.h"

struct VoicePacks;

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
    FIELD(QString, wordVoice);  // of a character; empty: the system's
    FIELD(QString, exampleVoice);
    FIELD(bool, choosesVoice);  // of meanings: there is more than one for this language
    FIELD(bool, korean);        // is what meanings are read in
    FIELD(QString, voice);      // empty: the most natural one
    FIELD(QList<VoiceOption>, voices);
    FIELD(int, sessionWordCount);
    FIELD(int, wordRepeats);
    FIELD(int, meaningRepeats);
    FIELD(int, exampleRepeats);
    FIELD(double, speechRate);
    FIELD(double, gapSeconds);
};

/// Who reads words, sentences and meanings aloud, and how a listen session goes. Each choice holds
/// at once.
class ReadAloudSettings : public ViewModel {
    VIEW_MODEL(ReadAloudSettingsState)
    Q_PROPERTY(VoicePackModel *characters READ characters CONSTANT FINAL)
    Q_PROPERTY(VoicePackModel *koreans READ koreans CONSTANT FINAL)
public:
    ReadAloudSettings(Settings &settings, VoicePacks &packs, ReadAloudPlayer &player, const Ui &ui);
    VoicePackModel *characters() { return &characters_; }
    VoicePackModel *koreans() { return &koreans_; }
    Q_INVOKABLE void chooseWordVoice(const QString &id);
    Q_INVOKABLE void chooseExampleVoice(const QString &id);
    /// Chooses the voice of meanings by its `id`. One of the system introduces itself.
    Q_INVOKABLE void chooseVoice(const QString &id);
    Q_INVOKABLE void setSessionWordCount(int words) { listen_.sessionWordCount.set(words).start(); }
    Q_INVOKABLE void setWordRepeats(int times) { listen_.wordRepeats.set(times).start(); }
    Q_INVOKABLE void setMeaningRepeats(int times) { listen_.meaningRepeats.set(times).start(); }
    Q_INVOKABLE void setExampleRepeats(int times) { listen_.exampleRepeats.set(times).start(); }
    Q_INVOKABLE void setSpeechRate(double rate) { listen_.speechRate.set(rate).start(); }
    Q_INVOKABLE void setGapSeconds(double seconds) { listen_.gapSeconds.set(seconds).start(); }

private:
    QList<VoiceOption> meaningVoices() const;
    void read();
    Task<> findVoices();
    Task<> introduce(QString id);

    Settings &settings_;
    ListenSettings &listen_;
    ReadAloudPlayer &player_;
    const Ui &ui_;
    VoicePackModel characters_, koreans_;
    QList<TtsVoice> voices_;
};
