#pragma once
#include "core/onnx/ort_runtime.h"
#include "speech/speech_model.h"
#include <map>

/// Style vectors of a voice.
struct SupertonicStyle {
    std::vector<float> ttl, dp;
    static SupertonicStyle fromJson(const nlohmann::json &json);
};

/// Mono, 44,100 Hz.
QByteArray encodeWav16(std::span<const float> samples);

/// Korean speech synthesis with four networks: duration, text encoding, denoising in several steps,
/// and vocoder.
class SupertonicModel : public SpeechModel {
public:
    SupertonicModel(const QString &folder, const QString &runtime, int threads);
    QByteArray synthesize(const QString &text, const QString &voice) override;
    std::vector<float> synthesize(const QString &text, const SupertonicStyle &style) const;

private:
    const SupertonicStyle &styleOf(const QString &voice);
    OrtSession open(const char *network, int threads) const;

    const QString folder_;
    const std::vector<int64_t> index_;
    const OrtRuntime runtime_;
    const OrtSession durationPredictor_, textEncoder_, vectorEstimator_, vocoder_;
    std::map<QString, SupertonicStyle> styles_;
};
