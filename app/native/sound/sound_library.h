#pragma once
#include "core/lazy_library.h"
#include <functional>
#include <stop_token>

/// Plays a WAV file. Returns when it has ended or was stopped.
using PlaySound = void(
    const QByteArray &wav, std::stop_token stop, const std::function<void()> &heard);
/// Returns when the headphones, or whatever else sounds are heard on, are gone.
using AwaitLostOutput = void(std::stop_token stop);

/// A function of the library that talks to the sound server.
template <class Function>
Function &soundLibrary(const char *name) {
    return resolveFunction<Function>("pulse_sound", name);
}
