#pragma once
#include "native/host_channels.h"

/// Asks the system for time to finish an answer while Quelta is in the background, and gives it
/// back at its end. Where nothing is put to sleep there, as on a desktop, nobody serves the
/// channel: then no time is granted, and none runs out.
class AssistantBackgroundExecution : public QObject {
public:
    AssistantBackgroundExecution(HostChannels &host, std::function<void()> expired);
    ~AssistantBackgroundExecution() override;

private:
    struct Time {
        QString id;
        enum { Asked, Granted, RunOut, Unwanted } state = Asked;
    };
    static Task<> ask(HostChannels &host, std::shared_ptr<Time> time);
    static Task<bool> tell(HostChannels &host, QString method, QString id);

    HostChannels &host_;
    const std::shared_ptr<Time> time_;
};
