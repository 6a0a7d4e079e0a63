#pragma once
#include "core/task.h"
#include "speech_model.h"
#include <QThreadPool>

/// Speech synthesis with a downloaded model, on its own thread. The model is loaded on first use
/// and released after a minute without requests. If it can't be loaded, all requests fail for a
/// minute. Caches recent results. `timeout` is that minute.
class NeuralVoice : public QObject {
public:
    using Open = std::function<SpeechModel *()>;
    explicit NeuralVoice(Open open, std::chrono::milliseconds timeout = std::chrono::minutes(1));
    /// Doesn't wait for a running synthesis.
    ~NeuralVoice() override;
    Task<QByteArray> synthesize(QString text, QString voice);

    /// Whether the learner knows that this voice fails. Reset when it works again.
    bool failureReported = false;

private:
    struct Worker;
    Task<> releaseWhenIdle(Run);

    std::shared_ptr<Worker> worker_;
    std::vector<std::pair<QString, QByteArray>> cache_;  // cached results, the latest last
    LatestOnly uses_;
};
