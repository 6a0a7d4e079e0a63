#pragma once
#include "native/sound/sound_library.h"
#include <memory>
#include <pulse/pulseaudio.h>

template <auto release> struct Release {
    void operator()(auto *it) const { release(it); }
};
template <class T, auto release> using Owned = std::unique_ptr<T, Release<release>>;

/// Thrown by `Server::wait` after a stop request.
struct Stopped {};

/// Connection to PulseAudio. Its event loop only runs inside `wait`.
class Server {
public:
    explicit Server(std::stop_token stop)
        : stop_(stop), wake_(stop, [this] { pa_mainloop_wakeup(loop_.get()); }) {
        pa_context_connect(context_.get(), nullptr, PA_CONTEXT_NOFLAGS, nullptr);
        wait([this] { return pa_context_get_state(context_.get()) == PA_CONTEXT_READY; });
    }
    pa_context *context() const { return context_.get(); }

    void wait(auto until) {
        while (!until()) {
            if (stop_.stop_requested()) throw Stopped();
            if (!PA_CONTEXT_IS_GOOD(pa_context_get_state(context()))) fail();
            pa_mainloop_iterate(loop_.get(), true, nullptr);
        }
    }
    void finish(pa_operation *asked) {
        const Owned<pa_operation, pa_operation_unref> operation(asked);
        wait([&] { return pa_operation_get_state(asked) != PA_OPERATION_RUNNING; });
    }
    [[noreturn]] void fail() const {
        throw NoSoundOutput(
            std::string("The sound server: ") + pa_strerror(pa_context_errno(context())));
    }

private:
    const Owned<pa_mainloop, pa_mainloop_free> loop_{pa_mainloop_new()};
    const Owned<pa_context, pa_context_unref> context_{
        pa_context_new(pa_mainloop_get_api(loop_.get()), "Quelta")};
    const std::stop_token stop_;
    const std::stop_callback<std::function<void()>> wake_;
};
