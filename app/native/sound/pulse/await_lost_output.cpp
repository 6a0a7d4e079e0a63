#include "native/sound/sound_library.h"
#include "pulse_server.h"

namespace {

/// Tracks the audio outputs in use.
class Outputs {
public:
    explicit Outputs(Server &server) : server_(server) {
        const auto notice = [](pa_context *, pa_subscription_event_type_t event, uint32_t sink,
                                void *outputs) {
            static_cast<Outputs *>(outputs)->notice(
                sink, (event & PA_SUBSCRIPTION_EVENT_TYPE_MASK) == PA_SUBSCRIPTION_EVENT_REMOVE);
        };
        pa_context_set_subscribe_callback(server.context(), notice, this);
        const int kinds = PA_SUBSCRIPTION_MASK_SINK | PA_SUBSCRIPTION_MASK_SERVER;
        server.finish(pa_context_subscribe(
            server.context(), pa_subscription_mask_t(kinds), nullptr, nullptr));
        check();
    }
    void awaitLoss() {
        for (;;) {
            const bool headphones = headphones_;
            server_.wait([this] { return std::exchange(changed_, false); });
            check();
            if (lost_ || (headphones && !headphones_)) return;
        }
    }

private:
    void notice(uint32_t sink, bool removed) {
        changed_ = true;
        lost_ |= removed && used_.contains(sink);
    }
    void check() {
        const auto take = [](pa_context *, const pa_sink_info *sink, int, void *outputs) {
            if (sink) static_cast<Outputs *>(outputs)->take(*sink);
        };
        server_.finish(
            pa_context_get_sink_info_by_name(server_.context(), "@DEFAULT_SINK@", take, this));
        // Forgets the previous outputs that still exist: after switching to another one, the
        // learner may turn them off.
        const auto forget = [](pa_context *, const pa_sink_info *sink, int, void *outputs) {
            if (sink) static_cast<Outputs *>(outputs)->used_.remove(sink->index);
        };
        for (const uint32_t sink : QSet(used_))
            if (sink != heard_)
                server_.finish(
                    pa_context_get_sink_info_by_index(server_.context(), sink, forget, this));
    }
    void take(const pa_sink_info &sink) {
        const int plug = sink.active_port ? sink.active_port->type : PA_DEVICE_PORT_TYPE_UNKNOWN;
        headphones_ = plug == PA_DEVICE_PORT_TYPE_HEADPHONES || plug == PA_DEVICE_PORT_TYPE_HEADSET;
        used_ += heard_ = sink.index;
    }

    Server &server_;
    QSet<uint32_t> used_;
    uint32_t heard_ = PA_INVALID_INDEX;
    bool changed_ = false, lost_ = false, headphones_ = false;
};

}  // namespace

extern "C" Q_DECL_EXPORT void awaitLostOutput(std::stop_token stop) try {
    Server server(stop);
    Outputs outputs(server);
    try {
        outputs.awaitLoss();
    } catch (const std::runtime_error &) {  // the server has ended, and its outputs with it
    }
} catch (Stopped) {}
