#include "background_execution.h"
#include <QUuid>

static const QString channel = "quelta/assistant_background";

AssistantBackgroundExecution::AssistantBackgroundExecution(
    HostChannels &host, std::function<void()> expired)
    : host_(host),
      time_(std::make_shared<Time>(QUuid::createUuid().toString(QUuid::WithoutBraces))) {
    host.subscribe(
        channel, *this, [time = time_, expired = std::move(expired)](const QVariantMap &event) {
            if (event["expired"] != time->id || time->state == Time::RunOut) return;
            time->state = Time::RunOut;
            expired();
        });
    ask(host, time_).detach();
}

AssistantBackgroundExecution::~AssistantBackgroundExecution() {
    if (time_->state == Time::Granted) call(host_, "end", time_->id).detach();
    else if (time_->state == Time::Asked) time_->state = Time::Unwanted;
}

Task<> AssistantBackgroundExecution::ask(HostChannels &host, std::shared_ptr<Time> time) {
    if (!co_await call(host, "begin", time->id)) co_return;
    if (time->state == Time::Asked) time->state = Time::Granted;
    else if (time->state == Time::Unwanted) co_await call(host, "end", time->id);
}

Task<bool> AssistantBackgroundExecution::call(HostChannels &host, QString method, QString id) {
    try {
        co_return (co_await host.invoke(channel, method, {{"id", id}})).toBool();
    } catch (const ChannelFailure &) { co_return false; }
}
