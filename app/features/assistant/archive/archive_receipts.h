#pragma once
#include "config/preferences.h"
#include "core/json/codec.h"

/// What this device and the archive had in common last of a conversation.
struct SeenInArchive {
    VALUE(SeenInArchive)
    FIELD(QString, generation);
    FIELD(QString, revision);
    FIELD(QString, digest);
    OPTIONAL(QString, state);  // identifies what was stored here
};

/// What this device remembers of its transfers. Changes take effect at once, also on a full disk,
/// when only the server can keep the conversations. Receipts that are lost at the end of the
/// program, or can't be read, only cause more transfers.
class ArchiveReceipts {
public:
    ArchiveReceipts(Preferences &preferences, const QString &userId)
        : preferences_(preferences), prefix_("ai_archive_transport_v2:" + userId + ':') {}

    /// Fast enough for many calls.
    std::optional<SeenInArchive> seen(const QString &key) const;
    Task<bool> saveSeen(const QHash<QString, SeenInArchive> &seen);
    void forgetSeen(const QString &key);

    /// The interrupted upload of a conversation, or null.
    Json pending(const QString &key) const { return read("pending", key); }
    Task<bool> savePending(const QString &key, const Json &upload);
    Task<bool> saveUploaded(const QString &key, const SeenInArchive &seen);

    /// The interrupted deletion of the archive, or null.
    Json deletion() const { return read("delete", "archive"); }
    Task<bool> saveDeletion(const Json &begun);

    /// The archive that this device has used last.
    std::optional<QString> generation() const { return text("generation"); }
    Task<bool> saveGeneration(const std::optional<QString> &generation);
    /// Its revision that was merged last.
    std::optional<QString> merged() const { return text("merged"); }
    Task<bool> saveMerged(const QString &revision);

    Task<bool> clear();

private:
    QString nameOf(const char *kind, const QString &subject = "archive") const;
    std::optional<QString> text(const char *kind) const { return preferences_.text(nameOf(kind)); }
    Json read(const char *kind, const QString &subject) const;

    Preferences &preferences_;
    const QString prefix_;
    mutable QHash<QString, std::optional<SeenInArchive>> seen_;  // those that were read, by key
};
