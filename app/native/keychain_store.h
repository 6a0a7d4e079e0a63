#pragma once
#include "secure_store.h"

/// Keeps secrets in the keychain of the learner's desktop. Where that can't be used they stay in memory, for this run only.
class KeychainStore : public SecureStore {
public:
    /// `unavailable` hears why the keychain can't be used.
    explicit KeychainStore(std::function<void(QString reason)> unavailable) : unavailable_(std::move(unavailable)) {}

    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString value) override;
    Task<> remove(QString key) override;

private:
    void giveUp(const QString &reason);

    const std::function<void(QString)> unavailable_;
    bool usable_ = true;
    MemoryStore memory_;
};
