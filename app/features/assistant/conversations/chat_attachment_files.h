#pragma once
#include "core/task.h"
#include <QHash>
#include <QSet>
#include <QUrl>

class HostChannels;

/// Attachments that were sent, in a folder for each conversation, inside the private folder that
/// the host provides. While that can't be written, as on a full disk, they are in memory.
class ChatAttachmentFiles : public QObject {
public:
    ChatAttachmentFiles(HostChannels &host, const QString &userId);

    /// Completes when the files are written, or have to wait for the next change.
    Task<> save(QString sessionKey, QHash<QString, QByteArray> files);
    Task<std::optional<QByteArray>> read(QString sessionKey, QString id);
    /// The address of an attachment, if it exists. Empty for an invalid ID.
    QUrl urlOf(const QString &sessionKey, const QString &id) const;

    /// Whether there are any.
    Task<bool> exist();

    /// Deletes the attachments that a conversation no longer refers to.
    Task<> retainOnly(QString sessionKey, QSet<QString> ids);
    /// Deletes the attachments of all conversations of a learner. Continues after this object was
    /// destroyed.
    Task<> deleteAllOf(QString userId);

private:
    Task<> prepare();
    Task<> open();
    Task<> write();
    Task<> write(QString sessionKey, QString id, QByteArray content);
    QString folderOf(const QString &sessionKey) const;
    QString pathOf(const QString &sessionKey, const QString &id) const;

    HostChannels &host_;
    const QString user_;
    QString root_;
    QHash<QString, QHash<QString, QByteArray>> unwritten_;  // by conversation and ID
    QSet<QString> writing_;                                 // IDs
};
