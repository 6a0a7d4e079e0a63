#include "supertonic_model.h"
#include "korean_text.h"
#include <QFile>
#include <QtEndian>
#include <random>

using Json = nlohmann::json;

static constexpr int samplesPerSecond = 44100, samplesPerFrame = 3072, channels = 144, steps = 8;
static constexpr double speed = 1.05, longest = 120;  // seconds

static Json jsonIn(const QString &path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        throw std::runtime_error((path + ": " + file.errorString()).toStdString());
    return Json::parse(file.readAll().toStdString());
}

static void collect(const Json &data, std::vector<float> &numbers) {
    if (!data.is_array()) return numbers.push_back(data.get<float>());
    for (const Json &each : data) collect(each, numbers);
}

static std::vector<float> tensor(
    const Json &style, const char *name, const std::vector<int> &shape) {
    const Json &given = style.at(name);
    if (given.at("dims") != Json(shape))
        throw std::runtime_error(std::string(name) + " dims " + given.at("dims").dump() +
            ", expected " + Json(shape).dump());
    std::vector<float> numbers;
    collect(given.at("data"), numbers);
    if (numbers.size() != size_t(shape[1]) * size_t(shape[2]))
        throw std::runtime_error(
            std::string(name) + " has " + std::to_string(numbers.size()) + " values");
    return numbers;
}

SupertonicStyle SupertonicStyle::fromJson(const Json &json) {
    return {tensor(json, "style_ttl", {1, 50, 256}), tensor(json, "style_dp", {1, 8, 16})};
}

SupertonicModel::SupertonicModel(const QString &folder, const QString &runtime, int threads)
    : folder_(folder),
      index_(jsonIn(folder + "/unicode_indexer.json").get<std::vector<int64_t>>()),
      runtime_(runtime),
      durationPredictor_(open("duration_predictor", threads)),
      textEncoder_(open("text_encoder", threads)),
      vectorEstimator_(open("vector_estimator", threads)),
      vocoder_(open("vocoder", threads)) {}

OrtSession SupertonicModel::open(const char *network, int threads) const {
    return OrtSession(runtime_, folder_ + "/" + network + ".int8.onnx", threads);
}

const SupertonicStyle &SupertonicModel::styleOf(const QString &voice) {
    const auto known = styles_.find(voice);
    return known != styles_.end()
        ? known->second
        : styles_.emplace(voice, SupertonicStyle::fromJson(jsonIn(folder_ + "/" + voice + ".json")))
              .first->second;
}

QByteArray SupertonicModel::synthesize(const QString &text, const QString &voice) {
    return encodeWav16(synthesize(text, styleOf(voice)));
}

std::vector<float> SupertonicModel::synthesize(
    const QString &text, const SupertonicStyle &style) const {
    const std::vector<int64_t> ids = textToIds(text, index_);
    const int64_t letters = int64_t(ids.size());
    const OrtInput textIds{"text_ids", {1, letters}, ids},
        textMask{"text_mask", {1, 1, letters}, std::vector<float>(ids.size(), 1.0f)};
    const OrtInput sound{"style_ttl", {1, 50, 256}, style.ttl},
        pace{"style_dp", {1, 8, 16}, style.dp};

    const double seconds =
        durationPredictor_.run({textIds, pace, textMask}, "duration").data.at(0) / speed;
    if (!(seconds >= 0 && seconds <= longest))
        throw std::runtime_error("The voice model returned invalid data");
    const auto wanted = size_t(seconds * samplesPerSecond);
    const auto frames = int64_t(wanted + samplesPerFrame - 1) / samplesPerFrame;
    const OrtFloatTensor said = textEncoder_.run({textIds, sound, textMask}, "text_emb");

    std::mt19937 random(std::random_device{}());
    std::normal_distribution<float> noise;
    std::vector<float> latent(size_t(channels * frames));
    std::ranges::generate(latent, [&] { return noise(random); });
    const std::vector<float> latentMask(size_t(frames), 1.0f);
    for (int step = 0; step < steps; ++step)
        latent = vectorEstimator_
                     .run({{"noisy_latent", {1, channels, frames}, latent},
                              {"text_emb", said.shape, said.data}, sound,
                              {"latent_mask", {1, 1, frames}, latentMask}, textMask,
                              {"current_step", {1}, std::vector{float(step)}},
                              {"total_step", {1}, std::vector{float(steps)}}},
                         "denoised_latent")
                     .data;
    auto samples = vocoder_.run({{"latent", {1, channels, frames}, latent}}, "wav_tts").data;
    if (std::ranges::any_of(samples, [](float sample) { return std::isnan(sample); }))
        throw std::runtime_error("The voice model returned invalid data");
    samples.resize(std::min(samples.size(), wanted));
    return samples;
}

QByteArray encodeWav16(std::span<const float> samples) {
    const auto size = uint32_t(2 * samples.size());
    QByteArray wav;
    wav.reserve(44 + size);
    const auto add = [&](auto number) {
        number = qToLittleEndian(number);
        wav.append(reinterpret_cast<const char *>(&number), sizeof number);
    };
    wav += "RIFF", add(uint32_t(36 + size)), wav += "WAVEfmt ", add(uint32_t(16)), add(uint16_t(1)),
        add(uint16_t(1));
    add(uint32_t(samplesPerSecond)), add(uint32_t(2 * samplesPerSecond)), add(uint16_t(2)),
        add(uint16_t(16)), wav += "data", add(size);
    for (const float sample : samples)
        add(int16_t(
            std::lround((std::isnan(sample) ? 1 : std::clamp(sample, -1.0f, 1.0f)) * 32767)));
    return wav;
}
