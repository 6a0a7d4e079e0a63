#pragma once
#include "core/json/json.h"
#include "core/task.h"
#include <QStringList>

class Session;

/// The conversations that earlier versions kept on this device, sealed with a key of the learner's.
/// They are brought over once.
class EncryptedChatMigration : public QObject {
public:
    explicit EncryptedChatMigration(Session &session) : session_(session) {}

    /// Joins them with the conversations of today, unless there are some already.
    Task<> migrate();
    Task<> clear();

private:
    Task<QByteArray> key();
    QList<Json> open(const QByteArray &key) const;
    Json messages(const QString &sessionKey, const QByteArray &key) const;

    Session &session_;
};
