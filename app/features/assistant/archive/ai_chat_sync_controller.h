#pragma once
#include "ai_archive_repository.h"
#include <QTimer>

class AiChatSettings;

/// Keeps the conversations here in step with the archive, for as long as the learner wants that.
/// While the assistant is busy, it waits.
class AiChatSyncController : public QObject {
    Q_OBJECT
public:
    enum Status { Ready, Syncing, Done, Failed, Unavailable, ConsentRequired };

    explicit AiChatSyncController(Session &session);

    bool isOn() const;
    Status status() const { return status_; }
    /// The learner agrees to what the archive keeps, and from now on it is kept up.
    Task<> switchOn();
    /// What is on its way has ended then.
    Task<> switchOff();
    /// Ends when there is nothing more to do at the moment.
    Task<> syncNow();

signals:
    void changed();

private:
    void follow();
    Task<> watch(Run run);
    Task<> resume();
    void resumeWhenIdle();
    Task<> drain();
    Task<Status> synchronize();
    bool mayRun() const;
    void show(Status status);

    Session &session_;
    AiChatSettings &settings_;
    AiArchiveRepository &archive_;
    Status status_ = Ready;
    bool wanted_ = false;  // something may have changed since the last time
    bool watching_ = false;
    LatestOnly watches_;
    std::unique_ptr<ScopedStopSource> waiting_;  // for the server
    std::optional<Task<>> running_;
    QTimer retry_;
};
