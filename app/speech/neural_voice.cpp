/*
 * Turns text into WAV data with a model that lives on a pool of one thread. A request looks in the
 * cache first; a miss restarts the idle timer and queues the work. Loading, synthesis and the idle
 * release all go through that queue, so the model needs no lock.
 */
#include "neural_voice.h"
#include "core/background.h"
#include "core/waiting.h"
#include <QDeadlineTimer>

struct NeuralVoice::Worker {
    Worker(Open open, std::chrono::milliseconds timeout) : open(std::move(open)), timeout(timeout) {
        thread.setMaxThreadCount(1);
    }
    QByteArray speak(const QString &text, const QString &voice) {
        // an immediate retry would fail again, after the same delay
        if (!retry.hasExpired()) std::rethrow_exception(failure);
        try {
            if (!model) model.reset(open());
        } catch (const std::exception &) {
            failure = std::current_exception();
            retry.setRemainingTime(timeout);
            throw;
        }
        const QByteArray wav = model->synthesize(text, voice);
        // A usual WAV header is 44 bytes, so a bare header counts as a failure. This is outside
        // the `try`: the next call uses the model again without a delay.
        if (!wav.startsWith("RIFF") || wav.size() <= 44)
            throw std::runtime_error("The voice model returned no audio");
        return wav;
    }
    const Open open;
    const std::chrono::milliseconds timeout;
    std::unique_ptr<SpeechModel> model;
    std::exception_ptr failure;
    // Has expired when constructed, so the first call loads the model.
    QDeadlineTimer retry;  // loads it again after that
    QThreadPool thread;    // last, so that it stops first
};

NeuralVoice::NeuralVoice(Open open, std::chrono::milliseconds timeout)
    : worker_(std::make_shared<Worker>(std::move(open), timeout)) {}

NeuralVoice::~NeuralVoice() {
    worker_->thread.clear();
    // Destroying `thread` waits for its running job. Moving the last reference into a job of the
    // global pool makes that wait happen there and not in the caller.
    QThreadPool::globalInstance()->start([worker = std::move(worker_)] {});
}

Task<QByteArray> NeuralVoice::synthesize(QString text, QString voice) {
    const QString key = voice + ":" + text;
    const auto known = std::ranges::find(cache_, key, &std::pair<QString, QByteArray>::first);
    if (known != cache_.end()) {
        // Keeps the entry that was unused for longest at the front, where it is dropped first:
        // with a, b, c a hit on a gives b, c, a.
        std::rotate(known, known + 1, cache_.end());
        co_return cache_.back().second;
    }
    // The time counts from the start of the request. A release that comes due during a long
    // synthesis waits behind it in the queue.
    releaseWhenIdle(uses_.start()).detach();
    const QByteArray wav = co_await inBackground(
        [worker = worker_.get(), text, voice] { return worker->speak(text, voice); },
        worker_->thread);
    failureReported = false;
    cache_.emplace_back(key, wav);
    if (cache_.size() > 64) cache_.erase(cache_.begin());
    co_return wav;
}

Task<> NeuralVoice::releaseWhenIdle(Run) {
    co_await pause(*this, worker_->timeout);
    worker_->thread.start([worker = worker_.get()] { worker->model.reset(); });
}
