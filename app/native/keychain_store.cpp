#include "keychain_store.h"
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QLibrary>
#include <QThread>
#include <qt6keychain/keychain.h>

using namespace QKeychain;

namespace {

constexpr auto service = "Quelta";

/// A thread for all keychain jobs of the process: QtKeychain may block, and runs its jobs in the
/// thread that used it first.
QObject &keychainThread() {
    static QThread thread;
    static QObject *const inside = [] {
        auto *made = new QObject;
        made->moveToThread(&thread);
        thread.start();
        qAddPostRoutine([] {
            thread.quit();
            thread.wait();
        });
        return made;
    }();
    return *inside;
}

struct Reply {
    Error error = NoError;
    QString reason, text;
};

bool answered = false;  // whether the last call reached the keychain

/// Resets the connection of libsecret, which doesn't notice that the keychain service has
/// restarted.
void closeConnection() {
    if (const auto disconnect = QLibrary("secret-1", 0).resolve("secret_service_disconnect"))
        disconnect();
}

/// Without a default keyring, the desktop asks for the password of a new one. If the learner
/// cancels that, the error is only that the keyring is missing.
bool isNewKeyringRefused(const Reply &reply) {
    return reply.error == OtherError &&
        reply.reason.contains("/org/freedesktop/secrets/collection/");
}

/// Whether the keyring has the secret, but is locked, which libsecret doesn't tell apart from a
/// missing one.
bool isLocked(const QString &key) {
    using Attributes = QMap<QString, QString>;
    qDBusRegisterMetaType<Attributes>();
    auto search = QDBusMessage::createMethodCall("org.freedesktop.secrets",
        "/org/freedesktop/secrets", "org.freedesktop.Secret.Service", "SearchItems");
    search.setAutoStartService(false);
    search << QVariant::fromValue(Attributes{{"server", service}, {"user", key}});
    const QVariantList found = QDBusConnection::sessionBus().call(search).arguments();
    return found.size() == 2 && !qdbus_cast<QList<QDBusObjectPath>>(found[1]).isEmpty();
}

template <class Work>
void begin(const QString &key, const QString &text, std::shared_ptr<Promise<Reply>> reply) {
    auto *work = new Work(service);
    work->setKey(key);
    if constexpr (std::is_same_v<Work, WritePasswordJob>) work->setTextData(text);
    QObject::connect(work, &Job::finished, work, [=] {
        Reply given{work->error(), work->errorString()};
        if (isNewKeyringRefused(given)) given.error = AccessDeniedByUser;
        if (given.error == EntryNotFound && isLocked(key))
            given = {AccessDeniedByUser, "The keyring is locked"};
        if (given.error == OtherError && std::exchange(answered, false)) {
            closeConnection();
            return begin<Work>(key, text, reply);
        }
        answered = given.error != OtherError;
        if constexpr (std::is_same_v<Work, ReadPasswordJob>) given.text = work->textData();
        reply->set(given);
    });
    work->start();
}

template <class Work>
Task<Reply> ask(const QString &key, const QString &text = {}) {
    auto reply = std::make_shared<Promise<Reply>>();
    QMetaObject::invokeMethod(&keychainThread(), [=] { begin<Work>(key, text, reply); });
    return reply->wait();
}

}  // namespace

static bool isDenied(Error error) { return error == AccessDenied || error == AccessDeniedByUser; }

Task<std::optional<QString>> KeychainStore::read(QString key) {
    const auto pending = std::ranges::find(pending_, key, &Change::key);
    if (pending != pending_.end()) co_return pending->secret;
    const Reply reply = co_await ask<ReadPasswordJob>(key);
    locked_ = isDenied(reply.error);
    if (reply.error == NoError) {
        denied_ = false;
        co_return reply.text;
    }
    if (reply.error != EntryNotFound) reportFailure(reply.reason, locked_);
    co_return std::nullopt;
}

/// After a refusal, each refresh of the session doesn't ask the learner again, unlike other
/// changes.
Task<> KeychainStore::change(QString key, std::optional<QString> secret) {
    const bool isRefresh = secret && std::ranges::any_of(pending_, [&](const Change &each) {
        return each.key == key && each.secret;
    });
    pending_.removeIf([&](const Change &each) { return each.key == key; });
    pending_ += {key, secret};
    if (!isRefresh) denied_ = false;
    deliver();
    co_await *work_;
    if (!secret && pending_.contains(Change{key, {}}))
        throw SecureStoreFailure(lastError_.toStdString());
}

void KeychainStore::deliver() {
    if (!work_ || work_->settled()) work_ = flush();
}

Task<> KeychainStore::flush() {
    while (!pending_.isEmpty() && !denied_) {
        const Change next = pending_.first();
        Reply reply = co_await (next.secret ? ask<WritePasswordJob>(next.key, *next.secret)
                                            : ask<ReadPasswordJob>(next.key));
        // only reading unlocks the keyring, while deleting ignores what is locked
        if (!next.secret && reply.error == NoError)
            reply = co_await ask<DeletePasswordJob>(next.key);
        if (reply.error != NoError && reply.error != EntryNotFound)
            co_return reportFailure(reply.reason, isDenied(reply.error));
        lastError_.clear();
        pending_.removeOne(next);
    }
}

void KeychainStore::reportFailure(const QString &reason, bool denied) {
    denied_ = denied;
    if (denied)
        QDBusConnection::sessionBus().connect("org.freedesktop.secrets", {},
            "org.freedesktop.Secret.Service", "CollectionChanged", this,
            SLOT(follow(QDBusObjectPath)));
    if (std::exchange(lastError_, reason).isEmpty()) emit unavailable(reason);
}

void KeychainStore::follow(const QDBusObjectPath &keyring) {
    auto question = QDBusMessage::createMethodCall(
        "org.freedesktop.secrets", keyring.path(), "org.freedesktop.DBus.Properties", "Get");
    question << "org.freedesktop.Secret.Collection" << "Locked";
    QDBusConnection::sessionBus().callWithCallback(question, this, SLOT(resume(QDBusVariant)));
}

void KeychainStore::resume(const QDBusVariant &locked) {
    if (locked.variant().toBool()) return;
    denied_ = false;
    deliver();
    emit unlocked();
}
