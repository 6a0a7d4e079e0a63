#pragma once
#include "core/task.h"
#include "speech_model.h"
#include <QThreadPool>

/// Speaks with a downloaded model on a thread of its own. The model is loaded when it first speaks,
/// and let go after a quiet minute. What was heard before is there at once.
class NeuralVoice : public QObject {
public:
    using Open = std::function<SpeechModel *()>;
    explicit NeuralVoice(Open open);
    /// Nobody waits for what it is still saying.
    ~NeuralVoice() override;
    Task<QByteArray> synthesize(QString text, QString voice);

private:
    struct Worker;
    Task<> releaseWhenIdle(Run);

    std::shared_ptr<Worker> worker_;
    std::vector<std::pair<QString, QByteArray>> cache_;  // the newest last
    LatestOnly uses_;
};
