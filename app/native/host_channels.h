#pragma once
#include "core/task.h"
#include <QMap>
#include <QVariant>

/// A refusal of the host, told by a code such as "ocr_busy".
struct ChannelFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What the program around the application does for it. It serves methods on channels; both have names.
class HostChannels : public QObject {
public:
    using Method = std::function<Task<QVariant>(QVariantMap arguments)>;

    void serve(const QString &channel, const QString &name, Method method) { methods_[{channel, name}] = std::move(method); }
    Task<QVariant> invoke(QString channel, QString name, QVariantMap arguments = {}) {
        const Method method = methods_.value({channel, name});
        if (!method) throw ChannelFailure("not_implemented");
        co_return co_await method(arguments);
    }

private:
    QMap<std::pair<QString, QString>, Method> methods_;
};
