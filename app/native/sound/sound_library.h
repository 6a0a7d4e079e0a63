#pragma once
#include "core/lazy_library.h"
#include <functional>
#include <stdexcept>
#include <stop_token>

/// There is no audio output, or no sound server.
struct NoSoundOutput : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Plays a WAV file. Blocks until its end or a stop request. Calls `heard` when the playback
/// starts. Throws `NoSoundOutput` if nothing can be heard.
using PlaySound = void(
    const QByteArray &wav, std::stop_token stop, const std::function<void()> &heard);
/// Blocks until the audio output in use, such as headphones, is disconnected, or the sound server
/// ends. Throws if there is none.
using AwaitLostOutput = void(std::stop_token stop);

/// Returns a function of the plugin for PulseAudio.
template <class Function>
Function &soundLibrary(const char *name) {
    return resolveFunction<Function>("pulse_sound", name);
}
