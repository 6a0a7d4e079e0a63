#include "byok_key_storage.h"
#include "api_key.h"
#include "config/preferences.h"
#include "core/waiting.h"
#include "data/local/account_removal.h"
#include "native/secure_store.h"
#include "session.h"
#include <QCryptographicHash>

using namespace std::chrono_literals;

static constexpr auto keychainTimeout = 2s;

ByokKeyStorage::ByokKeyStorage(Session &session) : session_(session) {
    connect(session.platform.secrets.get(), &SecureStore::unlocked, this, [this] {
        for (const AiProvider whose : {AiProvider::openai, AiProvider::claude})
            if (stored_[int(whose)].state == StoredKey::Silent) load(whose).detach();
    });
}

QString ByokKeyStorage::entryOf(AiProvider whose) const {
    return apiKeyEntries[int(whose)] + session_.userId;
}

QString ByokKeyStorage::currentOf(AiProvider whose) const {
    return "ai_current_key_v1:" + wireName(whose) + ':' + session_.userId;
}

QString ByokKeyStorage::refusedOf(AiProvider whose) const {
    return "ai_refused_key_v1:" + wireName(whose) + ':' + session_.userId;
}

bool ByokKeyStorage::isRefused(AiProvider whose) const {
    const auto &preferences = *session_.platform.preferences;
    const auto refused = preferences.text(refusedOf(whose));
    return refused && *refused == preferences.text(currentOf(whose)).value_or("");
}

void ByokKeyStorage::noteRefusal(AiProvider whose, bool refused) {
    if (refused == isRefused(whose)) return;
    auto &preferences = *session_.platform.preferences;
    const QString current = preferences.text(currentOf(whose)).value_or("");
    (refused ? preferences.setText(refusedOf(whose), current)
             : preferences.remove(refusedOf(whose)))
        .detach();
    emit changed();
}

static QString hashOf(const QString &key) {
    return QCryptographicHash::hash(key.toUtf8(), QCryptographicHash::Sha256).toHex();
}

Task<std::optional<QString>> ByokKeyStorage::read(AiProvider whose) {
    const auto fetching = fetch(whose);
    const bool answered = co_await waitWithTimeout(*this, keychainTimeout, fetching);
    co_return answered ? co_await fetching : std::nullopt;
}

Task<std::optional<QString>> ByokKeyStorage::fetch(AiProvider whose) {
    SecureStore &secrets = *session_.platform.secrets;
    const auto current = [&] { return session_.platform.preferences->text(currentOf(whose)); };
    const auto before = current();
    std::optional<QString> key;
    try {
        key = co_await secrets.read(entryOf(whose));
        if (key && current().value_or(hashOf(*key)) != hashOf(*key)) {
            key.reset();
            // otherwise another key was saved meanwhile
            if (current() == before) co_await secrets.remove(entryOf(whose));
        }
    } catch (const SecureStoreFailure &) {
        // treated as missing
    }
    const bool good = key && std::holds_alternative<QString>(parseApiKey(whose, *key));
    co_return good ? key : std::nullopt;
}

/// Both stores are changed at once, so that the next call already uses the new key.
Task<> ByokKeyStorage::write(AiProvider whose, QString key) {
    const auto current = session_.platform.preferences->setText(currentOf(whose), hashOf(key));
    session_.platform.secrets->askAgain();
    const Task<> writing = session_.platform.secrets->write(entryOf(whose), key);
    const bool answered = co_await waitWithTimeout(*this, keychainTimeout, writing);
    if (answered) co_await writing;
    co_await current;
    note(whose, {StoredKey::There, maskedKey(whose, key)});
}

Task<bool> ByokKeyStorage::remove(AiProvider whose) {
    const auto current = session_.platform.preferences->setText(currentOf(whose), "");
    const Task<> removing = session_.platform.secrets->remove(entryOf(whose));
    const bool answered = co_await waitWithTimeout(*this, keychainTimeout, removing);
    co_await current;
    note(whose, {StoredKey::Missing});
    try {
        if (answered) co_await removing;
        co_return answered;
    } catch (const SecureStoreFailure &) { co_return false; }
}

const StoredKey &ByokKeyStorage::stored(AiProvider whose) {
    if (stored_[int(whose)].state == StoredKey::Unread) load(whose).detach();
    return stored_[int(whose)];
}

Task<> ByokKeyStorage::load(AiProvider whose) {
    const StoredKey &known = stored_[int(whose)];
    stored_[int(whose)].state = StoredKey::Reading;
    const auto fetching = fetch(whose);
    const bool answered = co_await waitWithTimeout(*this, keychainTimeout, fetching);
    if (!answered && known.state == StoredKey::Reading) note(whose, {StoredKey::Silent});
    const auto key = co_await fetching;
    // another key was saved meanwhile
    if (known.state != StoredKey::Reading && known.state != StoredKey::Silent) co_return;
    if (key) co_return note(whose, {StoredKey::There, maskedKey(whose, *key)});
    const bool locked = session_.platform.secrets->isLocked();
    note(whose, {locked ? StoredKey::Silent : StoredKey::Missing});
}

Task<StoredKey> ByokKeyStorage::known(AiProvider whose) {
    co_await until(*this, &ByokKeyStorage::changed,
        [=, this] { return stored(whose).state != StoredKey::Reading; });
    co_return stored(whose);
}

void ByokKeyStorage::note(AiProvider whose, StoredKey key) {
    stored_[int(whose)] = std::move(key);
    emit changed();
}
