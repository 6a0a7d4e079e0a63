#pragma once
#include "secure_store.h"

/// Keeps secrets in the keychain of the learner's desktop. Where that can't be used they stay in memory, for this run only.
class KeychainStore : public SecureStore {
public:
    Task<std::optional<QString>> read(QString key) override;
    Task<> write(QString key, QString value) override;
    Task<> remove(QString key) override;

private:
    void giveUp(const QString &reason);

    bool usable_ = true;
    MemoryStore memory_;
};
