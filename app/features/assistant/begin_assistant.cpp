#include "ai_setup_texts.h"
#include "assistant_screen.h"
#include "common_texts.h"
#include "core/waiting.h"
#include "data/auth/leaving_learner.h"
#include "data/http/api_failure.h"
#include "data/local/account_removal.h"
#include "dialogs.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/assistant/archive/ai_chat_sync_controller.h"
#include "features/assistant/encrypted/encrypted_chat_migration.h"
#include "native/secure_store.h"
#include "ui.h"
#include <QGuiApplication>
#include <QTimer>

using namespace std::chrono_literals;

static Task<> untilClosed(QObject &, Task<QVariant> sheet) { co_await sheet; }

/// Opens the assistant in a sheet. Only one at a time.
static auto assistantSheet(Session &session) {
    return
        [&session, open = QPointer<AssistantScreen>()](AssistantHandoff about, bool fresh) mutable {
            if (open) session.ui.router.close(open);
            auto next = std::make_unique<AssistantScreen>(session, about, fresh);
            open = next.get();
            return untilClosed(
                session, session.ui.router.ask("Assistant/AssistantSheet", {}, std::move(next)));
        };
}

/// Lists what the next sign-in wouldn't bring back.
static Task<QStringList> onlyHere(Session &session) {
    const AiSetupTexts texts(session.ui.texts);
    auto &store = session.service<ChatSessionStore>();
    QStringList found;
    if (co_await session.service<AiArchiveRepository>().hasMore())
        found += texts.signOutConversations();
    if (store.hasUnsent()) found += texts.signOutQuestions();
    if (store.hasUndecided()) found += texts.signOutChanges();
    if (co_await store.hasAttachments()) found += texts.signOutAttachments();
    co_return found;
}

/// Closes the question below once a slow synchronization has left nothing to ask about.
static Task<> closeWhenSynchronized(Session &session) {
    auto &sync = session.service<AiChatSyncController>();
    co_await until(sync, &AiChatSyncController::changed,
        [&sync] { return sync.status() == AiChatSyncController::Done; });
    if ((co_await onlyHere(session)).isEmpty()) session.ui.router.close(&session);
}

/// Somebody else may be at the computer already, or nobody: without an answer, nothing is deleted.
static Task<bool> askToDelete(Session &session, QStringList found) {
    const auto keep = [&session] { session.ui.router.close(&session); };
    QObject::connect(qGuiApp, &QGuiApplication::lastWindowClosed, &session, keep);
    QTimer::singleShot(1min, &session, keep);
    if (session.service<AiChatSettings>().autoSync()) closeWhenSynchronized(session).detach();
    const AiSetupTexts texts(session.ui.texts);
    const QString nickname = session.service<LeavingLearner>().nickname,
                  others = session.service<AiArchiveRepository>().hasAny()
        ? ' ' + texts.signOutOthers()
        : QString();
    co_return co_await confirm(session.ui.router,
        {.title = nickname.isEmpty() ? texts.signOutTitle() : texts.signOutTitleFor(nickname),
            .message = found.join('\n') + "\n\n" + texts.signOutBody() + others,
            .confirmLabel = CommonTexts(session.ui.texts).delete_(),
            .cancelLabel = texts.signOutKeep(),
            .iconName = "log-out",
            .destructive = true,
            .typingCancels = true,
            .about = &session});
}

/// Whether the conversations may be deleted from this device: they return with the next sign-in, or
/// the learner agrees.
static Task<bool> mayDelete(Session &session) {
    if (AccountRemoval(session.platform).userId() == session.userId) co_return true;
    QStringList found = co_await onlyHere(session);
    if (!found.isEmpty() && session.service<AiChatSettings>().autoSync()) {
        co_await waitWithTimeout(session, 1s, session.service<AiChatSyncController>().syncNow());
        found = co_await onlyHere(session);
    }
    if (found.isEmpty() || co_await askToDelete(session, found)) co_return true;
    found = co_await onlyHere(session);
    co_return found.isEmpty();  // synchronized meanwhile
}

/// Tells other devices that nobody can decide on the changes any more, now or after the next
/// sign-in.
static Task<> discardProposals(Session &session) {
    auto &store = session.service<ChatSessionStore>();
    if (!store.hasUndecided()) co_return;
    auto &conversations = session.service<OpenConversations>();
    for (const ChatSessionMeta &meta : store.sessionIndex())
        if (meta.undecided) {
            const auto conversation = conversations.at(conversations.scopeOf(meta), meta.key);
            if (const auto *changes = conversation->changes())
                store.noteDeletedProposal(changes->question);
            conversation->discardChanges();
        }
    if (session.service<AiChatSettings>().autoSync())
        co_await waitWithTimeout(session, 1s, session.service<AiChatSyncController>().syncNow());
}

/// First ends what still adds to the conversations.
static Task<> deleteConversations(Session &session) {
    co_await session.service<OpenConversations>().finish();
    const bool deletes = co_await mayDelete(session),
               syncs = session.service<AiChatSettings>().autoSync();
    auto &archive = session.service<AiArchiveRepository>();
    if (!deletes) {
        if (!syncs) co_await archive.completeNextTime();
        co_return;
    }
    if (syncs) co_await AiArchiveRepository::endTransfer(session);
    else co_await archive.restoreNextTime();
    co_await session.service<ChatSessionStore>().leave();
    co_await discardProposals(session);
    co_await session.service<ChatSessionStore>().clear();
    co_await session.service<EncryptedChatMigration>().clear();
}

/// Continues a backup or its restoration, also after the server has failed for a while. If
/// something else is wrong, the next start tries it again.
static Task<> resumeTransfer(Session &session) {
    while (AiArchiveRepository::isInterrupted(session)) {
        try {
            co_return co_await session.service<AiArchiveRepository>().resume(
                [&session] { return session.service<OpenConversations>().idle(); });
        } catch (const AiArchiveDeleted &) {
            co_return session.ui.warn(AiSetupTexts(session.ui.texts).restoreIncomplete());
        } catch (const std::exception &) {
            const auto failure = std::current_exception();
            // another device may be changing the archive
            if (!isWorthRetrying(failure) && !answered(failure, 409)) co_return;
        }
        co_await pause(session, 10s);
    }
}

/// Also after the assistant was enabled while their key was locked away.
static void migrateEncryptedConversations(Session &session) {
    const auto migrate = [&session] { return session.service<EncryptedChatMigration>().migrate(); };
    const auto retry = [&session, migrate] {
        if (session.service<AiChatSettings>().useAi()) migrate().detach();
    };
    session.service<AiChatSettings>().beforeUse = migrate;
    QObject::connect(session.platform.secrets.get(), &SecureStore::unlocked, &session, retry);
    retry();
}

/// Provides the assistant to other pages.
void beginAssistant(Session &session) {
    session.runBeforeSignOut([&session] { return deleteConversations(session); }, 2min);
    migrateEncryptedConversations(session);
    auto &access = session.service<AssistantAccess>();
    access.busy = [&session] { return session.service<OpenConversations>().isAnyBusy(); };
    access.showAssistantSheet = assistantSheet(session);
    if (session.service<AiChatSettings>().autoSync()) session.service<AiChatSyncController>();
    else if (AiArchiveRepository::isInterrupted(session)) resumeTransfer(session).detach();
}
