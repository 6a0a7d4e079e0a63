/*
 * Turns a text into WAV data and plays it through the sink, with a downloaded voice or the
 * system's. Playback and samples share `requests_`: each takes a run before it waits and tests it
 * before it plays, so a slow synthesis can't play over a newer request. `synthesize` chooses the
 * voice by language and goes on to the system's voice if the downloaded one throws.
 */
#include "routing_read_aloud_player.h"
#include "config/voice_settings.h"
#include "core/japanese.h"
#include "native/sound/system_speech.h"
#include "packs/voice_packs.h"

Task<Task<>> RoutingReadAloudPlayer::speak(QString text, QString language, VoiceSurface surface,
    QString reading, std::stop_token stop, double rate) {
    if (text.isEmpty()) co_return silence();
    // Comes after the test for empty text, so that an empty text doesn't supersede a request in
    // preparation.
    const Run request = requests_.start();
    try {
        if (!reading.isEmpty()) text = co_await SystemSpeech::textReadAs(reading, text);
    } catch (const std::exception &) {  // synthesizes the text as written, without the reading
    }
    if (request.superseded()) co_return silence();
    const QByteArray wav = co_await synthesize(text, language, surface, rate);
    if (request.superseded() || stop.stop_requested()) co_return silence();
    co_return co_await sink_.play(wav, stop);
}

Task<> RoutingReadAloudPlayer::playSample(
    std::shared_ptr<NeuralVoice> voice, QString name, QString text, std::stop_token stop) {
    const Run request = requests_.start();
    const QByteArray wav = co_await voice->synthesize(text, name);
    if (!request.superseded() && !stop.stop_requested()) (void)co_await sink_.play(wav, stop);
}

void RoutingReadAloudPlayer::stop() {
    // A text still in synthesis hasn't reached the sink, so stopping only the sink would let it
    // play afterwards.
    requests_.cancel();
    sink_.stop();
}

Task<QByteArray> RoutingReadAloudPlayer::synthesize(
    QString text, QString language, VoiceSurface surface, double rate) {
    // A reference of its own, which keeps the voice alive if its pack is removed during the
    // synthesis.
    std::shared_ptr<NeuralVoice> voice;
    QString name;
    if (language.startsWith("ja", Qt::CaseInsensitive)) {
        // every voice would pronounce a single は as the particle わ
        if (text.size() == 1) text = hiraToKata(text);
        const auto character =
            (surface == VoiceSurface::Word ? voices_.word : voices_.example).value();
        if (character) voice = packs_.characters.voice(), name = QString::number(int(*character));
    } else if (language.startsWith("ko", Qt::CaseInsensitive)) {
        name = voices_.korean.value();
        if (!name.isEmpty()) voice = packs_.korean.voice();
    }
    // Null for other languages, without a selected voice, or if the pack isn't installed. These
    // cases use the system's voice without emitting `fellBack`.
    if (voice) {
        try {
            co_return co_await voice->synthesize(text, name);
        } catch (const std::exception &) {
            // `exchange` sets the flag and returns its old value, so of several failures in a row
            // only the first is reported.
            if (!std::exchange(voice->failureReported, true)) emit fellBack();
        }
    }
    const auto chosen = language == "en-US" ? voices_.english.value() : std::nullopt;
    // `rate` affects only the system's voice, and is limited here: 1.5 becomes 1.
    co_return co_await SystemSpeech::synthesize(
        text, chosen ? chosen->identifier : language, std::clamp(rate, 0.1, 1.0));
}
