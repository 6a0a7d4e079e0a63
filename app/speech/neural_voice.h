#pragma once
#include "core/task.h"
#include "speech_model.h"
#include <QThreadPool>

/// Speech synthesis with a downloaded model, on its own thread. The model is loaded on first use
/// and released after a minute without requests. Caches recent results.
class NeuralVoice : public QObject {
public:
    using Open = std::function<SpeechModel *()>;
    explicit NeuralVoice(Open open);
    /// Doesn't wait for a running synthesis.
    ~NeuralVoice() override;
    Task<QByteArray> synthesize(QString text, QString voice);

private:
    struct Worker;
    Task<> releaseWhenIdle(Run);

    std::shared_ptr<Worker> worker_;
    std::vector<std::pair<QString, QByteArray>> cache_;  // cached results, the latest last
    LatestOnly uses_;
};
