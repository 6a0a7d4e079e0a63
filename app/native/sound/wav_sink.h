#pragma once
#include "core/task.h"
#include <QThreadPool>
#include <stop_token>

/// Plays sounds, one at a time: a newer one takes the place of the one before.
class WavSink : public QObject {
public:
    /// Goes on as soon as the sound is heard, and gives a task that lasts until it ends or is cut
    /// off.
    virtual Task<Task<>> play(QByteArray wav) = 0;
    virtual void stop() = 0;
};

/// Plays through the sound server of the desktop.
class DesktopWavSink : public WavSink {
public:
    DesktopWavSink() { thread_.setMaxThreadCount(1); }
    ~DesktopWavSink() override { stop(); }
    Task<Task<>> play(QByteArray wav) override;
    void stop() override { playing_.request_stop(); }

private:
    std::stop_source playing_;
    QThreadPool thread_;  // only one, so that no two sounds mix
};
