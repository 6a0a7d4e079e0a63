#pragma once
#include "secure_store.h"

/// Keeps secrets in the keychain of the learner's desktop. What it doesn't take stays in memory,
/// and goes there with the next change: a keychain may be silent for a while, or start anew.
class KeychainStore : public SecureStore {
public:
    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString value) override { return change(key, value); }
    Task<> remove(QString key) override { return change(key, {}); }
    bool isPersistent() const override { return late_.isEmpty(); }

private:
    /// A secret to keep, or one to forget.
    struct Change {
        QString key;
        std::optional<QString> secret;
        bool operator==(const Change &) const = default;
    };
    Task<> change(QString key, std::optional<QString> secret);
    Task<> handOver();
    void miss(const QString &reason, bool denied);

    QList<Change> late_;  // what the keychain has yet to take, the oldest first
    std::optional<Task<>> work_;
    QString missed_;       // why the keychain took nothing last time
    bool denied_ = false;  // by the learner, who isn't asked again
};
