#include "read_aloud_settings.h"
#include "l10n/texts.h"
#include "native/speech/read_aloud_player.h"
#include "native/speech/system_speech.h"

ReadAloudSettings::ReadAloudSettings(Settings &settings, ReadAloudPlayer &player, const Ui &ui)
    : ViewModel(Ready), settings_(settings), listen_(settings.listen), player_(player), ui_(ui) {
    const std::initializer_list<SettingSignal *> shown{&settings.language, &settings.voices.english, &listen_.sessionWordCount, &listen_.wordRepeats,
                                                       &listen_.meaningRepeats, &listen_.exampleRepeats, &listen_.speechRate, &listen_.gapSeconds};
    for (const SettingSignal *setting : shown) connect(setting, &SettingSignal::changed, this, &ReadAloudSettings::read);
    read();
    findVoices().start();
}

void ReadAloudSettings::read() {
    const auto chosen = settings_.voices.english.value();
    QList<TtsVoice> voices = voices_;
    const bool missing = chosen && std::ranges::find(voices, chosen->identifier, &TtsVoice::identifier) == voices.end();
    if (missing) voices += *chosen;  // it is no longer installed, but still the learner's choice
    QList<VoiceOption> options;
    for (const TtsVoice &voice : voices) options += {voice.identifier, voice.name, voice.quality == TtsVoiceQuality::Enhanced};
    publish({.choosesVoice = settings_.meaningSpeechLang() == "en-US",
             .voice = chosen ? chosen->identifier : QString(),
             .voices = options,
             .sessionWordCount = listen_.sessionWordCount.value(),
             .wordRepeats = listen_.wordRepeats.value(),
             .meaningRepeats = listen_.meaningRepeats.value(),
             .exampleRepeats = listen_.exampleRepeats.value(),
             .speechRate = listen_.speechRate.value(),
             .gapSeconds = listen_.gapSeconds.value()});
}

Task<> ReadAloudSettings::findVoices() {
    try {
        voices_ = co_await SystemSpeech::voices("en-US");
        read();
    } catch (const std::exception &) {  // the system chooses
    }
}

Task<> ReadAloudSettings::introduce(QString id) {
    const auto voice = std::ranges::find(voices_, id, &TtsVoice::identifier);
    co_await settings_.voices.english.set(voice == voices_.end() ? std::nullopt : std::optional(*voice));
    emit player_.needed();
    try {
        co_await player_.speakUntilDone(ui_.texts.settings().meaningVoicePreview(), settings_.meaningSpeechLang(), VoiceSurface::Word);
    } catch (const std::exception &) {
        ui_.warn(ui_.texts.common().readAloudFailed());
    }
}
