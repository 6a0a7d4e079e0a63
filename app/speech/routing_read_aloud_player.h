#pragma once
#include "native/sound/wav_sink.h"
#include "read_aloud_player.h"

struct VoicePacks;
struct VoiceSettings;

/// Selects the voice for each text. Falls back to the system's voice if a downloaded one fails.
class RoutingReadAloudPlayer : public ReadAloudPlayer {
    Q_OBJECT
public:
    RoutingReadAloudPlayer(WavSink &sink, const VoiceSettings &voices, const VoicePacks &packs)
        : sink_(sink), voices_(voices), packs_(packs) {}
    Task<Task<>> speak(QString text, QString language, VoiceSurface surface, QString reading = {},
        std::stop_token stop = {}, double rate = 0.45) override;
    Task<> playSample(std::shared_ptr<NeuralVoice> voice, QString name, QString text,
        std::stop_token stop) override;
    void stop() override;

signals:
    /// A selected voice failed. Only emitted again after that voice has worked.
    void fellBack();

private:
    Task<QByteArray> synthesize(QString text, QString language, VoiceSurface surface, double rate);
    Task<> silence() { co_return; }

    WavSink &sink_;
    const VoiceSettings &voices_;
    const VoicePacks &packs_;
    LatestOnly requests_;
};
