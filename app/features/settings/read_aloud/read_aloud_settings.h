#pragma once
#include "core/scoped_stop_source.h"
#include "core/view_model.h"
#include "native/sound/tts_voice.h"
#include "voice_pack_model.h"

struct Settings;
struct VoicePacks;

/// A selectable voice.
struct VoiceOption {
    VALUE(VoiceOption)
    QML_VALUE_TYPE(voiceOption)
    FIELD(QString, id);
    FIELD(QString, name);
    FIELD(bool, enhanced);
};

struct ReadAloudSettingsState {
    VALUE(ReadAloudSettingsState)
    QML_VALUE_TYPE(readAloudSettingsState)
    FIELD(bool, choosesVoice);  // there is more than one voice for this language
    FIELD(bool, korean);        // language of meanings
    FIELD(QString, voice);      // empty for the default
    FIELD(QList<VoiceOption>, voices);
};

/// Settings for reading aloud: the voices of words, sentences and meanings.
class ReadAloudSettings : public ViewModel {
    VIEW_MODEL(ReadAloudSettingsState)
    Q_PROPERTY(VoicePackModel *characters READ characters CONSTANT FINAL)
    Q_PROPERTY(VoicePackModel *koreans READ koreans CONSTANT FINAL)
public:
    ReadAloudSettings(Settings &settings, VoicePacks &packs, ReadAloudPlayer &player, const Ui &ui);
    VoicePackModel *characters() { return &characters_; }
    VoicePackModel *koreans() { return &koreans_; }
    /// Selects the voice for meanings. A system voice plays a sample.
    Q_INVOKABLE void chooseVoice(const QString &id);

private:
    QList<VoiceOption> meaningVoices() const;
    void read();
    Task<> findVoices();
    Task<> playSample(QString id);

    Settings &settings_;
    ReadAloudPlayer &player_;
    const Ui &ui_;
    VoicePackModel characters_, koreans_;
    QList<TtsVoice> voices_;
    ScopedStopSource closing_;  // ends the sample
};
