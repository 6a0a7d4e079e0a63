#pragma once
#include "core/task.h"
#include <QMap>

/// A secret that could not be read, written or removed.
struct SecureStoreFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Keeps the learner's secrets by key. What is asked first is done first.
class SecureStore : public QObject {
    Q_OBJECT
public:
    virtual Task<std::optional<QString>> read(QString key) = 0;
    virtual Task<> write(QString key, QString value) = 0;
    virtual Task<> remove(QString key) = 0;
    /// Whether secrets are still there in the next run.
    virtual bool isPersistent() const { return true; }

signals:
    /// Secrets are kept for this run only, until their place opens again.
    void unavailable(const QString &reason);
};

/// Forgets everything at its end.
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
