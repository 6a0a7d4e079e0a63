#pragma once
#include "server_call.h"

/// The archive of the learner's conversations. `generation` identifies the archive, `revision` its
/// version, or that of a conversation. The server assigns both.
struct AiArchiveInfo {
    VALUE(AiArchiveInfo)
    OPTIONAL(DateTime, backedUpAt);
    FIELD(bool, consentAccepted);
    FIELD(bool, exists);
    OPTIONAL(QString, generation);
    OPTIONAL(QString, revision);
    FIELD(int, sessionCount);
    FIELD(bool, writesEnabled);
};

/// An archived conversation. Its messages are split into parts.
struct AiArchiveSession {
    VALUE(AiArchiveSession)
    FIELD(int, messageCount);
    FIELD(QString, metadataJson);
    FIELD(int, partCount);
    FIELD(QString, revision);
    FIELD(QString, sessionKey);
};

struct AiArchivePage {
    VALUE(AiArchivePage)
    // a huge conversation must not block the others
    static constexpr qsizetype maxBodySize = 200 << 20;
    FIELD(QString, generation);
    OPTIONAL(QString, nextCursor);  // missing on the last page
    FIELD(QString, revision);
    FIELD(QList<AiArchiveSession>, sessions);
};

struct AiArchivePart {
    VALUE(AiArchivePart)
    FIELD(QString, messagesJson);
};

struct AiArchiveStartRequest {
    VALUE(AiArchiveStartRequest)
    OPTIONAL(QString, expectedRevision);  // missing if the conversation isn't in the archive yet
    FIELD(QString, generation);
    FIELD(int, messageCount);
    FIELD(QString, metadataJson);
    FIELD(int, partCount);
    FIELD(QString, sessionKey);
    FIELD(QString, uploadId);
};

struct AiArchivePartRequest {
    VALUE(AiArchivePartRequest)
    FIELD(QString, generation);
    FIELD(QString, messagesJson);
};

struct AiArchiveCommitRequest {
    VALUE(AiArchiveCommitRequest)
    FIELD(QString, generation);
};

struct AiArchiveConsentRequest {
    VALUE(AiArchiveConsentRequest)
    FIELD(int, version) = 2;
};

/// The older backup format, with all conversations in one document.
struct AiBackupInfo {
    VALUE(AiBackupInfo)
    QML_VALUE_TYPE(aiBackupInfo)
    OPTIONAL(DateTime, backedUpAt);
    FIELD(bool, exists);
    OPTIONAL(QString, generation);  // of the archive, if the backup is one
    OPTIONAL(QString, revision);
    FIELD(int, sessionCount);
};

struct AiBackupResponse {
    VALUE(AiBackupResponse)
    static constexpr qsizetype maxBodySize = 200 << 20;  // contains all conversations of a learner
    FIELD(DateTime, backedUpAt);
    FIELD(QString, revision);
    FIELD(int, schemaVersion);
    FIELD(QString, snapshotJson);
};

struct AiConsentRequest {
    VALUE(AiConsentRequest)
    FIELD(int, version) = 1;
};

struct AiConsentResponse {
    VALUE(AiConsentResponse)
    FIELD(bool, accepted);
    OPTIONAL(DateTime, acceptedAt);
    FIELD(int, currentVersion);
};

struct AiArchiveControllerClient {
    HttpClient &http;
    Task<AiArchiveInfo> getAiArchiveInfo() {
        return call<AiArchiveInfo>(http, "GET", {"ai", "archive", "info"});
    }
    Task<AiArchiveInfo> acceptAiArchiveConsent() {
        return call<AiArchiveInfo>(
            http, "POST", {"ai", "archive", "consent"}, {}, AiArchiveConsentRequest());
    }
    Task<AiArchivePage> getAiArchiveSessions(
        std::optional<QString> after, QString generation, QString revision) {
        return call<AiArchivePage>(http, "GET", {"ai", "archive", "sessions"},
            {{"generation", generation}, {"revision", revision}, {"limit", 20}, {"after", after}});
    }
    Task<AiArchivePart> getAiArchivePart(
        QString generation, int part, QString revision, QString sessionKey) {
        return call<AiArchivePart>(http, "GET", {"ai", "archive", "session", "parts"},
            {{"generation", generation}, {"sessionKey", sessionKey}, {"revision", revision},
                {"part", part}});
    }
    Task<AiArchiveInfo> startAiArchiveUpload(AiArchiveStartRequest body) {
        return call<AiArchiveInfo>(http, "POST", {"ai", "archive", "uploads"}, {}, body);
    }
    Task<> putAiArchivePart(QString uploadId, int part, AiArchivePartRequest body) {
        return call(http, "PUT",
            {"ai", "archive", "uploads", uploadId, "parts", QString::number(part)}, {}, body);
    }
    Task<AiArchiveInfo> commitAiArchiveUpload(QString uploadId, AiArchiveCommitRequest body) {
        return call<AiArchiveInfo>(
            http, "POST", {"ai", "archive", "uploads", uploadId, "commit"}, {}, body);
    }
    Task<> deleteAiArchive(QString generation, QString requestId, QString revision) {
        return call(http, "DELETE", {"ai", "archive"},
            {{"generation", generation}, {"revision", revision}, {"requestId", requestId}});
    }
};

struct AiBackupControllerClient {
    HttpClient &http;
    Task<AiBackupInfo> getAiBackupInfo() {
        return call<AiBackupInfo>(http, "GET", {"ai", "backup", "info"});
    }
    Task<AiBackupResponse> downloadAiBackup() {
        return call<AiBackupResponse>(http, "GET", {"ai", "backup"});
    }
    Task<> deleteAiBackup(QString revision) {
        return call(http, "DELETE", {"ai", "backup"}, {{"revision", revision}});
    }
    Task<AiConsentResponse> acceptAiUseConsent() {
        return call<AiConsentResponse>(http, "PUT", {"ai", "consent"}, {}, AiConsentRequest());
    }
    Task<> revokeAiUseConsent() { return call(http, "DELETE", {"ai", "consent"}); }
};
