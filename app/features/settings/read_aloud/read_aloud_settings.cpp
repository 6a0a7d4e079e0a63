#include "read_aloud_settings.h"
#include "common_texts.h"
#include "config/settings.h"
#include "dialogs.h"
#include "native/sound/system_speech.h"
#include "settings_texts.h"
#include "speech/packs/voice_packs.h"
#include "speech/read_aloud_player.h"
#include "ui/voice/voice_labels.h"

static const QString characterPages = "https://voicevox.hiroshiba.jp/product/";

static VoicePackModel::Wording wordingOfCharacters(const Texts &texts) {
    const auto voices = [&texts] {
        const std::tuple<VoicevoxCharacter, const char *, const char *, const char *> all[] = {
            {VoicevoxCharacter::zundamon, "zundamon", "ずんだもん", "zundamon/"},
            {VoicevoxCharacter::shikokuMetan, "shikokuMetan", "四国めたん", "shikoku_metan/"},
            {VoicevoxCharacter::kasukabeTsumugi, "kasukabeTsumugi", "春日部つむぎ",
                "kasukabe_tsumugi/"},
            {VoicevoxCharacter::amehareHau, "amehareHau", "雨晴はう", "amehare_hau/"}};
        QList<PackVoice> voices;
        for (const auto &[character, key, name, page] : all)
            voices += {.id = QString::number(int(character)),
                .key = key,
                .name = characterLabel(texts, character),
                .ownName = name,
                .home = characterPages + page};
        return voices;
    };
    return {.voices = voices,
        .sample = "こんにちは。日本語を勉強しましょう。",
        .deleteTitle = SettingsTexts(texts).voiceDeleteTitle(),
        .key = "read-aloud-pack"};
}

static VoicePackModel::Wording wordingOfKoreans(const Ui &ui) {
    const auto voices = [&ui] {
        QList<PackVoice> voices;
        for (const QString id : {"F1", "F2", "M1", "M2"})
            voices += {.id = id, .key = "korean-" + id, .name = koreanVoiceLabel(ui.texts, id)};
        return voices;
    };
    const auto mayInstall = [&ui] {
        const SettingsTexts texts(ui.texts);
        return confirm(ui.router,
            {.title = texts.koreanPackDownloadTitle(),
                .message = texts.koreanPackDownloadNotice(),
                .confirmLabel = texts.koreanPackDownloadConfirm(),
                .confirmKey = "read-aloud-korean-pack-install-confirm",
                .iconName = "download",
                .calm = true});
    };
    return {.voices = voices,
        .sample = "안녕하세요. 오늘도 같이 공부해요.",
        .deleteTitle = SettingsTexts(ui.texts).koreanPackDeleteTitle(),
        .key = "read-aloud-korean-pack",
        .mayInstall = mayInstall};
}

ReadAloudSettings::ReadAloudSettings(
    Settings &settings, VoicePacks &packs, ReadAloudPlayer &player, const Ui &ui)
    : ViewModel(Ready),
      settings_(settings),
      player_(player),
      ui_(ui),
      characters_(packs.characters, wordingOfCharacters(ui.texts), player, ui),
      koreans_(packs.korean, wordingOfKoreans(ui), player, ui) {
    for (const AnySetting *setting : std::initializer_list<AnySetting *>{
             &settings.language, &settings.voices.korean, &settings.voices.english})
        connect(setting, &AnySetting::changed, this, &ReadAloudSettings::read);
    connect(&koreans_, &ViewModel::changed, this, &ReadAloudSettings::read);
    read();
    findVoices().detach();
}

void ReadAloudSettings::chooseVoice(const QString &id) {
    if (state().korean) settings_.voices.korean.set(id).detach();
    else playSample(id).detach();
}

/// Always includes the selected voice: a system voice may have been uninstalled, and only four
/// Korean ones are offered.
QList<VoiceOption> ReadAloudSettings::meaningVoices() const {
    QList<VoiceOption> options;
    if (settings_.meaningSpeechLang() == "ko-KR") {
        for (const PackVoice &voice : koreans_.voices()) options += {voice.id, voice.name};
        const QString chosen = settings_.voices.korean.value();
        if (!chosen.isEmpty() &&
            std::ranges::find(options, chosen, &VoiceOption::id) == options.end())
            options += {chosen, koreanVoiceLabel(ui_.texts, chosen)};
        return options;
    }
    for (const TtsVoice &voice : voices_)
        options += {voice.identifier, voice.name, voice.quality == TtsVoiceQuality::Enhanced};
    const auto chosen = settings_.voices.english.value();
    if (chosen && std::ranges::find(options, chosen->identifier, &VoiceOption::id) == options.end())
        options += {chosen->identifier, chosen->name, chosen->quality == TtsVoiceQuality::Enhanced};
    return options;
}

void ReadAloudSettings::read() {
    const bool korean = settings_.meaningSpeechLang() == "ko-KR";
    const auto english = settings_.voices.english.value();
    publish({.choosesVoice = !korean || koreans_.state().phase == VoicePackPhase::Ready,
        .korean = korean,
        .voice = korean ? settings_.voices.korean.value()
            : english   ? english->identifier
                        : QString(),
        .voices = meaningVoices()});
}

Task<> ReadAloudSettings::findVoices() {
    try {
        voices_ = co_await SystemSpeech::voices("en-US");
        read();
    } catch (const std::exception &) {  // use the default voice
    }
}

Task<> ReadAloudSettings::playSample(QString id) {
    const auto voice = std::ranges::find(voices_, id, &TtsVoice::identifier);
    co_await settings_.voices.english.set(
        voice == voices_.end() ? std::nullopt : std::optional(*voice));
    emit player_.needed();
    try {
        co_await player_.speakUntilDone(SettingsTexts(ui_.texts).meaningVoicePreview(),
            settings_.meaningSpeechLang(), VoiceSurface::Word, {}, closing_.get_token());
    } catch (const std::exception &) { ui_.warn(CommonTexts(ui_.texts).readAloudFailed()); }
}
