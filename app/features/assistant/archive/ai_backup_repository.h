#pragma once
#include "ai_archive_repository.h"

/// The backup can't be merged into the local conversations, but can be downloaded as a file.
struct AiArchiveLegacyRecoveryRequired : std::exception {};

/// The learner's backup: the archive, or the old single document.
class AiBackupRepository : public QObject {
public:
    using Checkpoint = AiArchiveRepository::Checkpoint;

    explicit AiBackupRepository(Session &session);

    Task<AiBackupInfo> info();
    /// Merges the backup into the local conversations. `seen` is what the learner has agreed to:
    /// more may have been added since, but nothing removed.
    Task<> restore(AiBackupInfo seen, Checkpoint checkpoint = {});
    Task<> remove(QString revision);
    /// Downloads the old document unchanged.
    Task<AiBackupResponse> download();

private:
    Task<AiBackupResponse> oldDocument();

    Session &session_;
    AiArchiveRepository &archive_;
};
