#pragma once
#include "config/settings.h"
#include "core/view_model.h"
#include "voice_pack_model.h"

struct VoicePacks;

/// A voice that the learner may choose.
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
    FIELD(bool, choosesVoice);  // of meanings: there is more than one for this language
    FIELD(bool, korean);        // is what meanings are read in
    FIELD(QString, voice);      // empty: the most natural one
    FIELD(QList<VoiceOption>, voices);
};

/// Who can read words, sentences and meanings aloud.
class ReadAloudSettings : public ViewModel {
    VIEW_MODEL(ReadAloudSettingsState)
    Q_PROPERTY(VoicePackModel *characters READ characters CONSTANT FINAL)
    Q_PROPERTY(VoicePackModel *koreans READ koreans CONSTANT FINAL)
public:
    ReadAloudSettings(Settings &settings, VoicePacks &packs, ReadAloudPlayer &player, const Ui &ui);
    VoicePackModel *characters() { return &characters_; }
    VoicePackModel *koreans() { return &koreans_; }
    /// Chooses the voice of meanings by its `id`. One of the system introduces itself.
    Q_INVOKABLE void chooseVoice(const QString &id);

private:
    QList<VoiceOption> meaningVoices() const;
    void read();
    Task<> findVoices();
    Task<> introduce(QString id);

    Settings &settings_;
    ReadAloudPlayer &player_;
    const Ui &ui_;
    VoicePackModel characters_, koreans_;
    QList<TtsVoice> voices_;
};
