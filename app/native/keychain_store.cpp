#include "keychain_store.h"
#include <QThread>
#include <qt6keychain/keychain.h>

using namespace QKeychain;

namespace {

/// QtKeychain may block, and it does one job after another on the thread that used it first: one thread for the whole process.
QObject &keychainThread() {
    static QThread thread;
    static QObject *const inside = [] {
        auto *made = new QObject;
        made->moveToThread(&thread);
        thread.start();
        qAddPostRoutine([] { thread.quit(); thread.wait(); });
        return made;
    }();
    return *inside;
}

struct Reply {
    Error error = NoError;
    QString reason, text;
};

template <class Work>
Task<Reply> ask(const QString &key, const QString &text = {}) {
    auto reply = std::make_shared<Answer<Reply>>();
    QMetaObject::invokeMethod(&keychainThread(), [=] {
        auto *work = new Work("Quelta");
        work->setKey(key);
        if constexpr (std::is_same_v<Work, WritePasswordJob>) work->setTextData(text);
        QObject::connect(work, &Job::finished, work, [=] {
            Reply given{work->error(), work->errorString()};
            if constexpr (std::is_same_v<Work, ReadPasswordJob>) given.text = work->textData();
            reply->set(given);
        });
        work->start();
    });
    return reply->wait();
}

}  // namespace

Task<std::optional<QString>> KeychainStore::read(QString key) {
    if (usable_) {
        const Reply reply = co_await ask<ReadPasswordJob>(key);
        if (reply.error == NoError) co_return reply.text;
        if (reply.error != EntryNotFound) giveUp(reply.reason);
    }
    co_return co_await memory_.read(key);
}

Task<> KeychainStore::write(QString key, QString value) {
    if (usable_) {
        const Reply reply = co_await ask<WritePasswordJob>(key, value);
        if (reply.error == NoError) co_return;
        giveUp(reply.reason);
    }
    co_await memory_.write(key, value);
}

Task<> KeychainStore::remove(QString key) {
    if (usable_) {
        const Reply reply = co_await ask<DeletePasswordJob>(key);
        if (reply.error != NoError && reply.error != EntryNotFound) throw SecureStoreFailure(reply.reason.toStdString());
    }
    co_await memory_.remove(key);
}

void KeychainStore::giveUp(const QString &reason) {
    if (std::exchange(usable_, false)) emit unavailable(reason);
}
