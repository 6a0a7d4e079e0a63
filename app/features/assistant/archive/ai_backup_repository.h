#pragma once
#include "ai_archive_repository.h"

/// What lies on the server can't be joined with the conversations here. It can still be saved as it
/// is.
struct AiArchiveLegacyRecoveryRequired : std::exception {};

/// The learner's backup, whichever there is: the archive, or the one piece that earlier versions
/// left on the server.
class AiBackupRepository : public QObject {
public:
    using ShouldContinue = AiArchiveRepository::ShouldContinue;

    explicit AiBackupRepository(Session &session);

    Task<AiBackupInfo> info();
    Task<> restore(ShouldContinue shouldContinue, QString revision);
    Task<> remove(QString revision);
    /// The earlier piece as it is.
    Task<AiBackupResponse> download();

private:
    Session &session_;
    AiArchiveRepository &archive_;
};
