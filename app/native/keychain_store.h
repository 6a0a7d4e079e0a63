#pragma once
#include "secure_store.h"
#include <QDBusObjectPath>
#include <QDBusVariant>

/// Stores secrets in the keychain of the desktop. Failed writes stay in a queue in memory and are
/// retried with the next change or when it is unlocked, since a keychain may be locked or restart.
class KeychainStore : public SecureStore {
    Q_OBJECT
public:
    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString value) override { return change(key, value); }
    Task<> remove(QString key) override { return change(key, {}); }
    void askAgain() override { denied_ = false; }
    bool isPersistent() const override { return pending_.isEmpty(); }
    bool isLocked() const override { return locked_; }

private slots:
    /// A keyring has changed: the learner may have unlocked it in another program.
    void follow(const QDBusObjectPath &keyring);
    void resume(const QDBusVariant &locked);

private:
    /// A write, or a removal if `secret` is empty.
    struct Change {
        QString key;
        std::optional<QString> secret;
        bool operator==(const Change &) const = default;
    };
    Task<> change(QString key, std::optional<QString> secret);
    Task<> flush();
    void deliver();
    void reportFailure(const QString &reason, bool denied);

    QList<Change> pending_;  // queue of changes, the oldest first
    std::optional<Task<>> work_;
    QString lastError_;    // the error of the last write
    bool denied_ = false;  // the learner refused access
    bool locked_ = false;  // therefore, the last secret could not be read
};
