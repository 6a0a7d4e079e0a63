/*
 * Turns a text into sound by optional kana replacement, synthesis and playback, and gives up
 * between these steps once a newer request has started.
 */
#pragma once
#include "read_aloud_player.h"
#include "wav_sink.h"

struct VoiceSettings;

/// Chooses the voice for each text, and lets only the newest be heard.
class RoutingReadAloudPlayer : public ReadAloudPlayer {
public:
    RoutingReadAloudPlayer(WavSink &sink, const VoiceSettings &voices) : sink_(sink), voices_(voices) {}
    Task<Task<>> speak(QString text, QString language, VoiceSurface surface, QString reading = {}) override;
    void stop() override;
    void setSpeechRate(double rate) override { rate_ = std::clamp(rate, 0.1, 1.0); }

private:
    Task<QByteArray> synthesize(const QString &text, const QString &language, VoiceSurface surface) const;
    Task<> silence() { co_return; }

    // The sink and the settings are only referenced, so both must outlive the player.
    WavSink &sink_;
    const VoiceSettings &voices_;
    Latest requests_;
    // SystemSpeech divides by 0.5, so this is 0.9 times the normal speed.
    double rate_ = 0.45;
};
