#pragma once
#include "ai_models.h"
#include "core/task.h"

class Session;

/// What is known of a key that the keychain may hold.
struct StoredKey {
    enum State { Unread, Reading, Silent, Missing, There };
    // Silent: the keychain has yet to answer, as while it asks for its password
    State state = Unread;
    QString masked = {};  // what may be shown of the key
    bool operator==(const StoredKey &) const = default;
};

/// The learner's own keys, one for each provider. They lie in the keychain and nowhere else. Nobody
/// waits long for one that asks for its password: it does its work once it is open.
class ByokKeyStorage : public QObject {
    Q_OBJECT
public:
    explicit ByokKeyStorage(Session &session) : session_(session) {}
    /// Nothing when there is none, or when the keychain does not give it.
    Task<std::optional<QString>> read(AiProvider whose);
    /// These fail when the keychain does.
    Task<> write(AiProvider whose, QString key);
    Task<> remove(AiProvider whose);
    /// Removes all keys of a learner who is gone for good, as far as the keychain allows it.
    Task<> forget();

    /// The keychain is asked when somebody first wants to know.
    const StoredKey &stored(AiProvider whose);
    /// The same once the keychain has answered, or has been silent for too long.
    Task<StoredKey> known(AiProvider whose);

signals:
    void changed();

private:
    QString entryOf(AiProvider whose) const;
    Task<std::optional<QString>> fetch(AiProvider whose);
    Task<> look(AiProvider whose);
    void note(AiProvider whose, StoredKey key);

    Session &session_;
    StoredKey stored_[2];
};
