/*
 * Plays a WAV file on the pool's thread and continues the caller once it is heard, handing over a
 * task for the end.
 */
#include "wav_sink.h"
#include "core/background.h"
#include "sound_library.h"

Task<Task<>> DesktopWavSink::play(QByteArray wav, std::stop_token stop) {
    playing_.request_stop();
    // A requested stop can't be withdrawn, so the new sound needs a fresh source.
    playing_ = std::stop_source();
    const auto heard = std::make_shared<Promise<void>>();
    const Task<> ended = inBackground(
        [wav, heard, stop, playing = playing_] {
            const std::stop_callback stopped(stop, [playing]() mutable { playing.request_stop(); });
            const auto tell = [heard] { heard->set({}); };
            const auto otherwise = qScopeGuard(tell);  // nothing could be played
            soundLibrary<PlaySound>("playSound")(wav, playing.get_token(), tell);
        },
        thread_);
    co_await heard->wait();
    co_return ended;
}
