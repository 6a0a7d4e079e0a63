#pragma once
#include "core/task.h"
#include <QMap>
#include <QVariant>

/// An error code from the host, such as "ocr_busy".
struct ChannelFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Channels between the application and its host: methods (request and response) and events
/// (publish and subscribe).
class HostChannels : public QObject {
public:
    using Callback = std::function<void(const QVariantMap &event)>;

    /// Registers a method. It returns its result directly or as a `Task`. If it takes a
    /// `std::stop_token` too, it can end early when nobody waits for the result any more.
    void registerMethod(const QString &channel, const QString &name, auto method) {
        methods_[{channel, name}] = [=, this](const QVariantMap &arguments, std::stop_token stop) {
            if constexpr (std::is_invocable_v<decltype(method), QVariantMap, std::stop_token>)
                return answerOf(*this, method(arguments, stop));
            else return answerOf(*this, method(arguments));
        };
    }
    Task<QVariant> invoke(
        QString channel, QString name, QVariantMap arguments = {}, std::stop_token stop = {}) {
        const Method method = methods_.value({channel, name});
        if (!method) throw ChannelFailure("not_implemented");
        co_return co_await method(arguments, stop);
    }

    /// Subscribes `listener` to the events of a channel until it is destroyed. It gets the initial
    /// events at once.
    void subscribe(const QString &channel, QObject &listener, const Callback &callback) {
        listeners_.push_back({&listener, channel, callback});
        if (const auto initialEvents = initialEvents_.value(channel))
            for (const QVariantMap &event : initialEvents()) callback(event);
    }
    bool hasListeners(const QString &channel) const {
        return std::ranges::any_of(listeners_,
            [&](const Listener &one) { return one.receiver && one.channel == channel; });
    }
    void publish(const QString &channel, const QVariantMap &event) {
        std::erase_if(listeners_, [](const Listener &one) { return !one.receiver; });
        const auto all = listeners_;  // a copy, since callbacks may subscribe or destroy listeners
        for (const Listener &one : all)
            if (one.receiver && one.channel == channel) one.callback(event);
    }
    void setInitialEvents(
        const QString &channel, std::function<QList<QVariantMap>()> initialEvents) {
        initialEvents_[channel] = std::move(initialEvents);
    }

private:
    using Method =
        std::function<Task<QVariant>(const QVariantMap &arguments, std::stop_token stop)>;
    static Task<QVariant> answerOf(QObject &, QVariant answer) { co_return answer; }
    template <class T> static Task<QVariant> answerOf(QObject &, Task<T> answer) {
        co_return co_await answer;
    }

    struct Listener {
        QPointer<QObject> receiver;
        QString channel;
        Callback callback;
    };
    QMap<std::pair<QString, QString>, Method> methods_;
    QMap<QString, std::function<QList<QVariantMap>()>> initialEvents_;
    std::vector<Listener> listeners_;
};
