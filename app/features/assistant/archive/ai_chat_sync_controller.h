#pragma once
#include "ai_archive_repository.h"
#include "core/scoped_stop_source.h"
#include "core/single_shot_timer.h"

class AiChatSettings;

/// How far the synchronization of the conversations is, or why it stopped.
namespace ChatSync {
Q_NAMESPACE
QML_ELEMENT
enum Value { Ready, Syncing, Done, Failed, Unavailable, ConsentRequired };
Q_ENUM_NS(Value)
}  // namespace ChatSync

/// Synchronizes conversations with the archive while the setting is on. Pauses while the assistant
/// is busy.
class AiChatSyncController : public QObject {
    Q_OBJECT
public:
    using Status = ChatSync::Value;
    using enum ChatSync::Value;

    explicit AiChatSyncController(Session &session);

    bool isOn() const;
    Status status() const { return status_; }
    /// Consents to the archive and starts the synchronization.
    Task<> switchOn();
    /// Completes when a running synchronization has ended.
    Task<> switchOff();
    /// Completes when everything is synchronized.
    Task<> syncNow();

signals:
    void changed();

private:
    void follow();
    void tryAgain();
    std::chrono::seconds nextDelay(Status end);
    void stopWatching();
    void giveUp();
    Task<> watch(Run run);
    Task<> resume();
    void resumeWhenIdle();
    Task<> drain();
    Task<Status> synchronize();
    void conclude(Status end);
    Task<> checkActive();
    bool mayRun() const;
    void show(Status status);

    Session &session_;
    AiChatSettings &settings_;
    AiArchiveRepository &archive_;
    Status status_ = Ready;
    bool wanted_ = false;  // there may be new changes
    bool watching_ = false;
    LatestOnly watches_;
    std::unique_ptr<ScopedStopSource> waiting_;  // the pending request for changes
    std::optional<Task<>> running_;
    std::chrono::seconds delay_;  // until the next attempt
    SingleShotTimer retry_;
    SingleShotTimer recheck_;  // reads the whole list some time after a change of another device
};
