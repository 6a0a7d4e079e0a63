#include "conversation_backup.h"
#include "ai_setup_texts.h"
#include "assistant_settings.h"
#include "common_texts.h"
#include "core/atomic_file.h"
#include "core/background.h"
#include "data/http/api_failure.h"
#include "dialogs.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/assistant/archive/ai_backup_repository.h"
#include "features/assistant/archive/ai_chat_sync_controller.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "features/assistant/open_conversations.h"
#include "ui.h"
#include <QEventLoopLocker>
#include <QLocale>

ConversationBackup::ConversationBackup(Session &session)
    : session_(session),
      archive_(session.service<AiArchiveRepository>()),
      backup_(session.service<AiBackupRepository>()),
      sync_(session.service<AiChatSyncController>()) {
    read();
    connect(&session.service<AiChatSettings>(), &AiChatSettings::changed, this,
        &ConversationBackup::read);
    connect(&sync_, &AiChatSyncController::changed, this, [this] {
        read();
        // the backup on the server is another one now
        if (state_.sync == ChatSync::Done || state_.sync == ChatSync::ConsentRequired) refresh();
    });
    connect(&archive_, &AiArchiveRepository::transferChanged, this, [this] {
        read();
        if (!state_.transferring) refresh();
    });
}

void ConversationBackup::read() {
    change([this](auto &s) {
        s.autoSync = sync_.isOn();
        s.sync = sync_.status();
        s.transferring = archive_.transfer().has_value();
        s.done = archive_.transfer() ? archive_.transfer()->done : 0;
        s.total = archive_.transfer() ? archive_.transfer()->total : 0;
    });
}

Task<> ConversationBackup::load(Run) {
    const AiBackupInfo there = co_await backup_.info();
    change([&](auto &s) { s.there = there; });
    finishLoading();
}

QString ConversationBackup::description() const {
    const AiSetupTexts texts(session_.ui.texts);
    const AiBackupInfo &there = state_.there;
    if (there.exists && !there.sessionCount) return texts.backupPending();
    if (!there.backedUpAt) return texts.backupNone();
    const QLocale locale(session_.ui.texts.isKorean() ? QLocale::Korean : QLocale::English);
    return texts.backupAt(locale.toString(there.backedUpAt->local().date(),
                              CommonTexts(session_.ui.texts).dateFormat()),
        there.sessionCount);
}

QString ConversationBackup::syncText() const {
    const AiSetupTexts texts(session_.ui.texts);
    const int unreadable = archive_.countUnreadable();
    switch (sync_.status()) {
    case ChatSync::Ready: return texts.syncReady();
    case ChatSync::Syncing: return texts.syncing();
    case ChatSync::Done: return unreadable ? texts.syncIncomplete(unreadable) : texts.syncDone();
    case ChatSync::ConsentRequired: return texts.syncConsentRequired();
    default: return texts.syncFailed();
    }
}

Task<> ConversationBackup::confirmAndRun(
    ConfirmDialogOptions question, std::function<Task<>()> work, QString done) {
    if (busy() || !co_await confirm(session_.ui.router, question)) co_return;
    const auto failure = co_await failureOf(work());
    refresh();
    if (failure) explain(failure);
    else if (!done.isEmpty()) session_.ui.say(done);
}

template <class Failure>
static bool is(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Failure &) { return true; } catch (const std::exception &) {
        return false;
    }
}

/// Another device has changed the backup.
static bool isConflict(std::exception_ptr failure) {
    return is<AiArchiveChanged>(failure) || answered(failure, 409);
}

void ConversationBackup::explain(std::exception_ptr failure) {
    const AiSetupTexts texts(session_.ui.texts);
    const auto answer = apiFailureOf(failure);
    const int status = answer ? answer->statusCode : 0;
    if (is<AiArchiveLegacyRecoveryRequired>(failure) ||
        (answer && answer->code == "AI_ARCHIVE_LEGACY_RECOVERY_REQUIRED")) {
        change([](auto &s) { s.needsRecovery = true; });
        session_.ui.warn(texts.legacyRecoveryBody());
    } else if (is<AiArchiveDeleted>(failure)) session_.ui.warn(texts.restoreIncomplete());
    else if (isConflict(failure)) session_.ui.warn(texts.backupChanged());
    else if (status == 429) session_.ui.warn(texts.rateLimited());
    else if (is<AiArchiveUnavailable>(failure)) session_.ui.warn(texts.archiveUnavailable());
    else session_.ui.warn(texts.networkError());
}

void ConversationBackup::setAutoSync(bool on) {
    if (busy() || assistantIsBusy(session_)) return;
    const AiSetupTexts texts(session_.ui.texts);
    if (on)
        confirmAndRun({.title = texts.autoSync(),
                          .message = texts.autoSyncConfirm(),
                          .confirmLabel = texts.autoSyncEnable(),
                          .iconName = "refresh-cw",
                          .calm = true},
            [this] { return sync_.switchOn(); }, {})
            .detach();
    else switchOff().detach();
}

Task<> ConversationBackup::switchOff() {
    if (const auto failure = co_await failureOf(sync_.switchOff())) explain(failure);
}

Task<> ConversationBackup::syncAndTell() {
    archive_.checkAgain();
    co_await sync_.syncNow();
    session_.ui.tell(syncText());
}

void ConversationBackup::backUp() {
    if (assistantIsBusy(session_)) return;
    const AiSetupTexts texts(session_.ui.texts);
    confirmAndRun(
        {.title = texts.backupNow(),
            .message = texts.backupConfirm(),
            .confirmLabel = texts.backupNow(),
            .iconName = "shield-check",
            .calm = true},
        [this] { return sendAll(); }, texts.backupDone())
        .detach();
}

Task<> ConversationBackup::sendAll() {
    const QEventLoopLocker running;  // also without a window
    co_await archive_.acceptScope();
    change([](auto &s) { s.needsRecovery = false; });
    co_await archive_.backUp([this] { return session_.service<OpenConversations>().idle(); });
}

Task<> ConversationBackup::restoreAll(AiBackupInfo seen) {
    const QEventLoopLocker running;
    co_await backup_.restore(seen, [this] { return session_.service<OpenConversations>().idle(); });
}

void ConversationBackup::restore() {
    if (assistantIsBusy(session_) || !state_.there.revision) return;
    const AiSetupTexts texts(session_.ui.texts);
    confirmAndRun(
        {.title = texts.restore(),
            .message = description() + "\n\n" + texts.restoreBody(),
            .confirmLabel = texts.restore(),
            .iconName = "history",
            .calm = true},
        [this, seen = state_.there] { return restoreAll(seen); }, texts.restoreDone())
        .detach();
}

/// As on a device where somebody has signed in again and not restored the backup, or if another
/// device has continued a conversation.
bool ConversationBackup::hasOnlyCopies(const AiBackupInfo &there) const {
    const auto here = session_.service<ChatSessionStore>().records();
    return std::ranges::count_if(here, &ChatRecord::count) < there.sessionCount ||
        (there.generation && there.sessionCount && archive_.isBehind(*there.revision));
}

void ConversationBackup::deleteBackup() {
    if (!state_.there.revision) return;
    const AiSetupTexts texts(session_.ui.texts);
    const bool losesSome = hasOnlyCopies(state_.there);
    confirmAndRun(
        {.title = texts.deleteBackup(),
            .message = (losesSome ? texts.deleteBackupLoss() + "\n\n" : QString()) +
                texts.deleteBackupBody(),
            .confirmLabel = texts.deleteBackup(),
            .iconName = "trash-2",
            .destructive = true},
        [this, agreed = losesSome ? state_.there.sessionCount : 0] { return removeAll(agreed); },
        texts.deleteDone())
        .detach();
}

/// Ends a running upload first, which would recreate the backup.
Task<> ConversationBackup::removeAll(int agreed) {
    const bool wasOn = sync_.isOn();
    co_await sync_.switchOff();
    if (const auto failure = co_await failureOf(removeLatest(agreed))) {
        if (wasOn) co_await session_.service<AiChatSettings>().setAutoSync(true);
        std::rethrow_exception(failure);
    }
    change([](auto &s) { s.needsRecovery = false; });
}

/// Other devices may have gone on with their conversations since the page was opened. Of those that
/// are only there, nothing may be lost but what the learner has agreed to: this many.
Task<> ConversationBackup::removeLatest(int agreed) {
    for (int attempt = 1;; ++attempt) {
        const AiBackupInfo there = co_await backup_.info();
        const bool losesMore = there.sessionCount > agreed && hasOnlyCopies(there);
        if (!there.revision || losesMore) throw AiArchiveChanged();
        const auto failure = co_await failureOf(backup_.remove(*there.revision));
        if (!failure) co_return;
        if (attempt == 5 || !isConflict(failure)) std::rethrow_exception(failure);
    }
}

void ConversationBackup::saveOriginal() {
    if (!state_.there.revision) return;
    const AiSetupTexts texts(session_.ui.texts);
    confirmAndRun({.title = texts.legacyRecoveryExport(),
                      .message = texts.legacyRecoveryBody(),
                      .confirmLabel = texts.legacyRecoveryExport(),
                      .iconName = "download",
                      .calm = true},
        [this, revision = *state_.there.revision] { return downloadOriginal(revision); }, {})
        .detach();
}

Task<> ConversationBackup::downloadOriginal(QString revision) {
    const AiBackupResponse backup = co_await backup_.download();
    if (backup.revision != revision) throw AiArchiveChanged();
    saveAsFile(backup.snapshotJson.toUtf8()).detach();
}

Task<> ConversationBackup::saveAsFile(QByteArray original) {
    const AiSetupTexts texts(session_.ui.texts);
    const QVariant place = co_await session_.ui.router.ask("Kit/FileChooser",
        {{"title", texts.legacyRecoveryExport()}, {"newName", "quelta-legacy-ai-backup.json"}});
    if (!place.isValid()) co_return;
    const bool saved = co_await inBackground(
        [path = place.toUrl().toLocalFile(), original] { return writeAtomically(path, original); });
    if (saved) session_.ui.say(texts.legacyRecoverySaved());
    else session_.ui.warn(texts.legacyRecoveryNotSaved());
}
