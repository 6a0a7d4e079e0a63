#include "native/sound/sound_library.h"
#include "pulse_server.h"
#include <QtEndian>

namespace {

/// WAV header as Open JTalk and eSpeak NG write it.
struct WavHeader {
    char riff[4];
    quint32_le size;
    char wave[8];
    quint32_le formatSize;
    quint16_le coding, channels;
    quint32_le rate, bytesPerSecond;
    quint16_le frame, bits;
    char data[4];
    quint32_le dataSize;
};

/// A playback stream.
class Stream {
public:
    Stream(Server &server, const pa_sample_spec &form, const std::function<void()> &heard)
        : server_(server), owned_(pa_stream_new(server.context(), "Voice", &form, nullptr)) {
        if (!stream_) server.fail();
        const auto tell = [](pa_stream *, void *heard) {
            (*static_cast<const std::function<void()> *>(heard))();
        };
        pa_stream_set_started_callback(stream_, tell, const_cast<std::function<void()> *>(&heard));
        constexpr auto asUsual = uint32_t(-1);
        // a larger buffer would delay the end of playback
        const pa_buffer_attr ahead{
            asUsual, uint32_t(pa_usec_to_bytes(200'000, &form)), asUsual, asUsual};
        pa_stream_connect_playback(
            stream_, nullptr, &ahead, PA_STREAM_ADJUST_LATENCY, nullptr, nullptr);
        wait([this] { return pa_stream_get_state(stream_) == PA_STREAM_READY; });
    }
    void play(QByteArrayView samples) {
        while (!samples.isEmpty()) {
            wait([this] { return pa_stream_writable_size(stream_) > 0; });
            const qsizetype size =
                std::min(samples.size(), qsizetype(pa_stream_writable_size(stream_)));
            pa_stream_write(stream_, samples.data(), size, nullptr, 0, PA_SEEK_RELATIVE);
            samples = samples.sliced(size);
        }
        const Owned<pa_operation, pa_operation_unref> end(
            pa_stream_drain(stream_, nullptr, nullptr));
        wait([&] { return pa_operation_get_state(end.get()) != PA_OPERATION_RUNNING; });
    }

private:
    void wait(auto until) {
        server_.wait([&] {
            const auto state = pa_stream_get_state(stream_);
            if (!PA_STREAM_IS_GOOD(state)) server_.fail();
            // Without a real output, the sound server plays to a null device.
            if (state == PA_STREAM_READY &&
                !qstrcmp(pa_stream_get_device_name(stream_), "auto_null"))
                throw NoSoundOutput("There is no sound output");
            return until();
        });
    }

    Server &server_;
    const Owned<pa_stream, pa_stream_unref> owned_;
    pa_stream *const stream_ = owned_.get();
};

}  // namespace

extern "C" Q_DECL_EXPORT void playSound(
    const QByteArray &wav, std::stop_token stop, const std::function<void()> &heard) try {
    const auto *header = reinterpret_cast<const WavHeader *>(wav.constData());
    if (wav.size() < qsizetype(sizeof(WavHeader)) || !wav.startsWith("RIFF") || header->bits != 16)
        throw std::runtime_error("Invalid WAV data");
    Server server(stop);
    Stream(server, {PA_SAMPLE_S16LE, header->rate, quint8(header->channels)}, heard)
        .play(QByteArrayView(wav).sliced(sizeof(WavHeader)));
} catch (Stopped) {}
