#pragma once
#include "core/task.h"
#include "features/ai/ai_models.h"

class Session;

/// The state of an API key in the keychain.
struct StoredKey {
    enum State { Unread, Reading, Silent, Missing, There };
    // `Silent`: the keychain is locked, or hasn't responded yet since it asks for its password
    State state = Unread;
    QString masked = {};  // masked key for display
    bool operator==(const StoredKey &) const = default;
};

/// The learner's API keys, one per provider, which are only stored in the keychain. Calls don't
/// wait long for a locked keychain, which completes them once it is unlocked. A hash in the
/// preferences tells which key is current, since the keychain may still have an earlier one.
class ByokKeyStorage : public QObject {
    Q_OBJECT
public:
    explicit ByokKeyStorage(Session &session);
    /// Returns nothing if there is no key or the keychain doesn't respond.
    Task<std::optional<QString>> read(AiProvider whose);
    /// Throws if the keychain fails.
    Task<> write(AiProvider whose, QString key);
    /// The key is no longer used. Returns whether it is also deleted from the keychain: one that is
    /// locked follows when it opens, perhaps after the next start.
    Task<bool> remove(AiProvider whose);

    /// Whether the provider has refused the current key.
    bool isRefused(AiProvider whose) const;
    void noteRefusal(AiProvider whose, bool refused);

    /// The first call reads the keychain.
    const StoredKey &stored(AiProvider whose);
    /// Waits until the keychain has responded, up to a timeout.
    Task<StoredKey> known(AiProvider whose);

signals:
    void changed();

private:
    QString entryOf(AiProvider whose) const;
    QString currentOf(AiProvider whose) const;
    QString refusedOf(AiProvider whose) const;
    Task<std::optional<QString>> fetch(AiProvider whose);
    Task<> load(AiProvider whose);
    void note(AiProvider whose, StoredKey key);

    Session &session_;
    StoredKey stored_[2];
};
