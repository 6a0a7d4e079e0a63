#include "wav_sink.h"
#include "core/background.h"
#include "sound_library.h"

Task<Task<>> DesktopWavSink::play(QByteArray wav) {
    stop();
    playing_ = std::stop_source();
    const auto heard = std::make_shared<Promise<void>>();
    const Task<> ended = inBackground(
        [wav, heard, stop = playing_.get_token()] {
            const auto tell = [heard] { heard->set({}); };
            const auto otherwise = qScopeGuard(tell);  // nothing could be played
            soundLibrary<PlaySound>("playSound")(wav, stop, tell);
        },
        thread_);
    co_await heard->wait();
    co_return ended;
}
