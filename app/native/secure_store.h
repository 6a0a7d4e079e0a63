#pragma once
#include "core/task.h"
#include <QMap>

/// Reading, writing or removing a secret failed.
struct SecureStoreFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Key-value store for secrets. Operations run in the order of their calls.
class SecureStore : public QObject {
    Q_OBJECT
public:
    virtual Task<std::optional<QString>> read(QString key) = 0;
    virtual Task<> write(QString key, QString value) = 0;
    virtual Task<> remove(QString key) = 0;
    /// Lets the next change ask for the password of the store although the learner has refused it:
    /// they are saving something themselves.
    virtual void askAgain() {}
    /// Whether secrets survive the end of the program.
    virtual bool isPersistent() const { return true; }
    /// Whether the last secret could not be read because the learner didn't unlock the store.
    virtual bool isLocked() const { return false; }

signals:
    /// Secrets are only kept in memory until the store is available again.
    void unavailable(const QString &reason);
    /// Secrets that could not be read may be readable now.
    void unlocked();
};

/// Keeps secrets in memory only.
class MemoryStore : public SecureStore {
public:
    Task<std::optional<QString>> read(QString key) override {
        const auto found = values.constFind(key);
        co_return found == values.cend() ? std::nullopt : std::optional(*found);
    }
    Task<> write(QString key, QString value) override {
        values[key] = value;
        co_return;
    }
    Task<> remove(QString key) override {
        values.remove(key);
        co_return;
    }
    bool isPersistent() const override { return false; }

    QMap<QString, QString> values;
};
