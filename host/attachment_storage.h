/*
 * Answers a channel method with the path of the attachment folder, which is made and restricted to
 * its owner on each request, so one deleted meanwhile comes back.
 */
#pragma once
#include "native/host_channels.h"
#include <QDir>

/// Provides a private folder for attachments, which is excluded from backups.
class AttachmentStorage : public QObject {
public:
    AttachmentStorage(HostChannels &channels, const QString &folder)
        : folder_(folder + "/chat_attachments") {
        channels.registerMethod(
            "quelta/storage", "attachmentsDir", [this](auto) { return open(); });
    }

private:
    Task<QVariant> open() {
        QFile tag(folder_ + "/CACHEDIR.TAG");
        // The order matters: the tag can only be written once the folder exists. mkpath also
        // succeeds for an existing folder, and an existing tag is kept.
        const bool ready = QDir().mkpath(folder_) &&
            QFile::setPermissions(
                folder_, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner) &&
            (tag.exists() ||
                (tag.open(QFile::WriteOnly) &&
                    tag.write("Signature: 8a477f597d28d172789f06886806bc55\n") > 0));
        if (!ready) throw ChannelFailure("attachment_storage_unavailable");
        co_return folder_;
    }
    const QString folder_;
};
