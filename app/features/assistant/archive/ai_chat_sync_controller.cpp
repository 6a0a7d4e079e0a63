#include "ai_chat_sync_controller.h"
#include "core/waiting.h"
#include "data/http/api_failure.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/assistant/open_conversations.h"
#include "session.h"
#include <QGuiApplication>

using namespace std::chrono_literals;
constexpr auto shortestDelay = 5s, longestDelay = 60s;
constexpr auto recheckDelay = 5min;

/// Errors that need an action of the learner.
static bool isFinal(AiChatSyncController::Status status) {
    return status == AiChatSyncController::Unavailable ||
        status == AiChatSyncController::ConsentRequired;
}

/// Goes on after a conflict, since another device that uploads a long history causes many.
static AiChatSyncController::Status statusOf(std::exception_ptr failure) {
    if (answered(failure, 409)) return AiChatSyncController::Syncing;
    try {
        std::rethrow_exception(failure);
    } catch (const AiArchiveUnavailable &) {
        return AiChatSyncController::Unavailable;
    } catch (const AiArchiveConsentRequired &) {
        return AiChatSyncController::ConsentRequired;
    } catch (const std::exception &) { return AiChatSyncController::Failed; }
}

AiChatSyncController::AiChatSyncController(Session &session)
    : session_(session),
      settings_(session.service<AiChatSettings>()),
      archive_(session.service<AiArchiveRepository>()),
      delay_(shortestDelay),
      retry_([this] { resume().detach(); }),
      recheck_(recheckDelay, [this] {
          archive_.checkAgain();
          wanted_ = true;
          resume().detach();
      }) {
    connect(&session.service<ChatSessionStore>(), &ChatSessionStore::changed, this, [this] {
        wanted_ = true;
        resume().detach();
    });
    connect(&session.service<ChatSessionStore>(), &ChatSessionStore::damaged, this,
        [this](const QString &key) {
            archive_.fetchAgain(key);
            wanted_ = true;
            resume().detach();
        });
    connect(&settings_, &AiChatSettings::changed, this, &AiChatSyncController::follow);
    // The learner may have fixed the problem elsewhere.
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
        [this](Qt::ApplicationState state) {
            if (state == Qt::ApplicationActive) tryAgain();
        });
    follow();
}

bool AiChatSyncController::isOn() const {
    return settings_.useAi() && settings_.autoSync() &&
        !session_.service<ChatSessionStore>().isClosed();
}
bool AiChatSyncController::mayRun() const {
    return isOn() && watching_ && !session_.service<OpenConversations>().isAnyBusy();
}

void AiChatSyncController::show(Status status) {
    if (std::exchange(status_, status) != status) emit changed();
}

/// Starts or stops with the setting.
void AiChatSyncController::follow() {
    if (isOn() == watching_) return;
    stopWatching();
    watching_ = isOn();
    show(Ready);
    if (watching_) watch(watches_.running()).detach();
}

/// After a failure, doesn't wait any longer.
void AiChatSyncController::tryAgain() {
    delay_ = shortestDelay;
    if (status_ == Failed) stopWatching();
    follow();
}

/// The time until the next attempt. Without a connection it grows.
std::chrono::seconds AiChatSyncController::nextDelay(Status end) {
    if (end != Failed) return shortestDelay;
    return std::exchange(delay_, std::min(2 * delay_, longestDelay));
}

void AiChatSyncController::stopWatching() {
    watching_ = false;
    watches_.cancel();
    waiting_.reset();
    retry_.stop();
}

/// After a final error. A new archive needs another consent on this device, so that the learner has
/// to switch the synchronization on again.
void AiChatSyncController::giveUp() {
    stopWatching();
    if (status_ == ConsentRequired) settings_.setAutoSync(false).detach();
}

/// Synchronizes when the server reports changes of other devices. While there was no connection,
/// they may have continued several conversations.
Task<> AiChatSyncController::watch(Run) {
    for (;;) {
        std::exception_ptr failure;
        try {
            AiArchiveInfo info = co_await archive_.info();
            archive_.requireScope(info);
            if (archive_.isBehind(*info.revision)) archive_.checkAgain();
            connect(&session_.service<OpenConversations>(), &OpenConversations::progressed, this,
                &AiChatSyncController::resumeWhenIdle, Qt::UniqueConnection);
            for (;;) {
                wanted_ = true;
                co_await resume();
                waiting_ = std::make_unique<ScopedStopSource>();
                info = co_await archive_.waitForChange(info, waiting_->get_token());
            }
        } catch (const std::exception &) { failure = std::current_exception(); }
        show(statusOf(failure));
        if (isFinal(status_)) co_return giveUp();
        co_await pause(*this, nextDelay(status_));
    }
}

Task<> AiChatSyncController::switchOn() {
    co_await archive_.acceptScope();
    co_await settings_.setAutoSync(true);
    syncNow().detach();
}

Task<> AiChatSyncController::switchOff() {
    co_await settings_.setAutoSync(false);
    if (running_) co_await *running_;
}

Task<> AiChatSyncController::syncNow() {
    tryAgain();
    retry_.stop();
    wanted_ = true;
    co_await resume();
}

/// Concurrent calls share one run.
Task<> AiChatSyncController::resume() {
    if (!running_ || running_->settled()) running_ = drain();
    return *running_;
}

void AiChatSyncController::resumeWhenIdle() {
    if (wanted_ && mayRun()) resume().detach();
}

Task<> AiChatSyncController::drain() {
    co_await pause(*this, 0ms);  // debounce: changes that occur together share one run
    while (wanted_ && !retry_.isActive() && mayRun()) {
        wanted_ = false;
        show(Syncing);
        const Status end = co_await synchronize();
        wanted_ |= end != Done;
        if (watching_) conclude(end);  // otherwise the reason why it stopped is displayed
    }
}

/// Shows how a synchronization has ended. After a temporary failure it is repeated.
void AiChatSyncController::conclude(Status end) {
    const bool isTemporary = end != Done && !isFinal(end);
    if (isTemporary && !mayRun()) return show(Ready);  // continues when the assistant is idle
    show(end);
    if (end == Done) delay_ = shortestDelay;
    if (isTemporary) retry_.start(nextDelay(end));
    if (isFinal(end)) giveUp();
}

Task<AiChatSyncController::Status> AiChatSyncController::synchronize() {
    try {
        wanted_ |= !co_await archive_.synchronize([this] { return checkActive(); });
        if (archive_.mayHaveMissed() && !recheck_.isActive()) recheck_.start();
        co_return Done;
    } catch (const std::exception &) { co_return statusOf(std::current_exception()); }
}

Task<> AiChatSyncController::checkActive() {
    if (!mayRun()) throw std::runtime_error("Conversation operation is no longer active");
    co_return;
}
