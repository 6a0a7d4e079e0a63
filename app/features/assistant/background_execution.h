#pragma once
#include "native/host_channels.h"

/// Requests background execution time from the system while a reply is generated. Desktop systems
/// don't suspend applications, so there the host doesn't offer this and time is unlimited.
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
    static Task<bool> call(HostChannels &host, QString method, QString id);

    HostChannels &host_;
    const std::shared_ptr<Time> time_;
};
