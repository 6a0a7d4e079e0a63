#pragma once
#include "core/json/json.h"
#include "core/task.h"
#include <QStringList>

class Session;

/// Migrates the encrypted conversations of earlier versions.
class EncryptedChatMigration : public QObject {
public:
    explicit EncryptedChatMigration(Session &session);

    /// Merges them into the current conversations.
    Task<> migrate();
    Task<> clear();

private:
    Task<QByteArray> key();
    QList<QByteArray> open(const QByteArray &key) const;
    Json messages(const QString &sessionKey, const QByteArray &key) const;

    Session &session_;
    const QString done_;  // a flag for each learner
};
