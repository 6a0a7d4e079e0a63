#pragma once
#include "core/task.h"
#include <QThreadPool>
#include <stop_token>

/// Audio output for one sound at a time. A new one stops the previous one.
class WavSink : public QObject {
public:
    /// Continues when the playback starts. The inner task completes when it ends or is stopped.
    /// `stop` ends this sound only.
    virtual Task<Task<>> play(QByteArray wav, std::stop_token stop = {}) = 0;
    virtual void stop() = 0;
};

/// Plays through PulseAudio.
class DesktopWavSink final : public WavSink {
public:
    DesktopWavSink() { thread_.setMaxThreadCount(1); }
    ~DesktopWavSink() override { stop(); }
    Task<Task<>> play(QByteArray wav, std::stop_token stop = {}) override;
    void stop() override { playing_.request_stop(); }

private:
    std::stop_source playing_;
    QThreadPool thread_;  // a single thread, so that sounds never overlap
};
