#pragma once
#include "core/task.h"
#include <QHash>
#include <QSet>

class HostChannels;

/// The photos and files that a learner has sent, a folder for each conversation, in the private
/// place that the host names.
class ChatAttachmentFiles : public QObject {
public:
    ChatAttachmentFiles(HostChannels &host, const QString &userId);

    /// Ends when the files are safe on the disk.
    Task<> save(QString sessionKey, QHash<QString, QByteArray> files);
    Task<std::optional<QByteArray>> read(QString sessionKey, QString id);
    /// Where a file lies if it is still there. Empty for what can't be the name of one.
    QString pathOf(const QString &sessionKey, const QString &id) const;

    /// Deletes what a conversation does not refer to any more.
    Task<> retainOnly(QString sessionKey, QSet<QString> ids);
    /// Everything that a learner has sent. It goes on when this has ended.
    Task<> deleteAllOf(QString userId);

private:
    Task<> prepare();
    Task<> open();
    QString folderOf(const QString &sessionKey) const;

    HostChannels &host_;
    const QString user_;
    QString root_;
};
