#include "routing_read_aloud_player.h"
#include "config/voice_settings.h"
#include "system_speech.h"

Task<Task<>> RoutingReadAloudPlayer::speak(QString text, QString language, VoiceSurface surface, QString reading) {
    if (text.isEmpty()) co_return silence();
    const Run request = requests_.start();
    if (!reading.isEmpty()) text = co_await SystemSpeech::textReadAs(reading, text);
    if (request.overtaken()) co_return silence();
    const QByteArray wav = co_await synthesize(text, language, surface);
    if (request.overtaken()) co_return silence();
    co_return co_await sink_.play(wav);
}

void RoutingReadAloudPlayer::stop() {
    requests_.start();
    sink_.stop();
}

/// The place for voices that the learner downloads: the characters for Japanese words and examples, the Korean ones for meanings.
Task<QByteArray> RoutingReadAloudPlayer::synthesize(const QString &text, const QString &language, VoiceSurface) const {
    const auto chosen = language == "en-US" ? voices_.english.value() : std::nullopt;
    return SystemSpeech::synthesize(text, chosen ? chosen->identifier : language, rate_);
}
