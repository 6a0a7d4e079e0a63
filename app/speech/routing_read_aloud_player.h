#pragma once
#include "native/sound/wav_sink.h"
#include "read_aloud_player.h"

struct VoicePacks;
struct VoiceSettings;

/// Chooses the voice for each text, and lets only the newest be heard. Where a downloaded voice
/// can't speak, the system's does.
class RoutingReadAloudPlayer : public ReadAloudPlayer {
    Q_OBJECT
public:
    RoutingReadAloudPlayer(WavSink &sink, const VoiceSettings &voices, const VoicePacks &packs)
        : sink_(sink), voices_(voices), packs_(packs) {}
    Task<Task<>> speak(
        QString text, QString language, VoiceSurface surface, QString reading = {}) override;
    Task<> introduce(std::shared_ptr<NeuralVoice> voice, QString name, QString text) override;
    void stop() override;
    void setSpeechRate(double rate) override { rate_ = std::clamp(rate, 0.1, 1.0); }

signals:
    /// The chosen voice can't speak. It is told once, until it speaks again.
    void fellBack();

private:
    Task<QByteArray> synthesize(QString text, QString language, VoiceSurface surface);
    Task<> silence() { co_return; }

    WavSink &sink_;
    const VoiceSettings &voices_;
    const VoicePacks &packs_;
    bool fallen_ = false;
    LatestOnly requests_;
    double rate_ = 0.45;
};
