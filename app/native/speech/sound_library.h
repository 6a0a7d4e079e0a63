#pragma once
#include <QCoreApplication>
#include <QLibrary>
#include <functional>
#include <stop_token>

/// Plays a WAV file. Returns when it has ended or was stopped.
using PlaySound = void(const QByteArray &wav, std::stop_token stop, const std::function<void()> &heard);
/// Returns when the headphones, or whatever else sounds are heard on, are gone.
using AwaitLostOutput = void(std::stop_token stop);

/// Finds a function of the library that talks to the sound server. libpulse brings many others along, so it is loaded for the first sound.
template <class Function>
Function &soundLibrary(const char *name) {
    const auto found = reinterpret_cast<Function *>(QLibrary::resolve(QCoreApplication::applicationDirPath() + "/libpulse_sound", name));
    if (!found) throw std::runtime_error("The sound library can't be loaded");
    return *found;
}
