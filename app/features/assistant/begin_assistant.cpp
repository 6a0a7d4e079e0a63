#include "ai_chat_settings.h"
#include "ai_chat_sync_controller.h"
#include "ai_setup_texts.h"
#include "assistant_screen.h"
#include "common_texts.h"
#include "data/auth/leaving_learner.h"
#include "data/local/account_removal.h"
#include "dialogs.h"
#include "encrypted_chat_migration.h"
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

/// Whether there are texts without a backup: conversations, or questions that weren't sent.
static Task<bool> hasUniqueTexts(QObject &, Session &session) {
    co_return session.service<ChatSessionStore>().hasUnsent() ||
        co_await session.service<AiArchiveRepository>().hasMore();
}

/// Attachments never have a backup.
static Task<bool> hasUniqueData(QObject &, Session &session) {
    co_return co_await hasUniqueTexts(session, session) ||
        co_await session.service<ChatSessionStore>().hasAttachments();
}

static QString titleOf(const AiSetupTexts &texts, bool hasTexts, const QString &nickname) {
    if (nickname.isEmpty())
        return hasTexts ? texts.signOutTitle() : texts.signOutAttachmentsTitle();
    return hasTexts ? texts.signOutTitleFor(nickname) : texts.signOutAttachmentsTitleFor(nickname);
}

/// Somebody else may be at the computer already, or nobody: without an answer, nothing is deleted.
static Task<bool> askToDelete(QObject &, Session &session) {
    const bool hasTexts = co_await hasUniqueTexts(session, session);
    const auto keep = [&session] { session.ui.router.close(&session); };
    QObject::connect(qGuiApp, &QGuiApplication::lastWindowClosed, &session, keep);
    QTimer::singleShot(1min, &session, keep);
    const AiSetupTexts texts = session.ui.texts.aiSetup();
    co_return co_await confirm(session.ui.router,
        {.title = titleOf(texts, hasTexts, session.service<LeavingLearner>().nickname),
            .message = hasTexts ? texts.signOutBody() : texts.signOutAttachmentsBody(),
            .confirmLabel = session.ui.texts.common().delete_(),
            .cancelLabel = texts.signOutKeep(),
            .iconName = "log-out",
            .destructive = true,
            .typingCancels = true,
            .about = &session});
}

/// Whether the conversations may be deleted from this device: nothing gets lost, or the learner
/// agrees.
static Task<bool> mayDelete(QObject &, Session &session) {
    const AccountRemoval removal(session.platform);
    if (removal.state() == AccountRemoval::Confirmed && removal.userId() == session.userId)
        co_return true;
    if (session.service<AiChatSettings>().autoSync())
        co_await waitWithTimeout(session, 1s, session.service<AiChatSyncController>().syncNow());
    if (!co_await hasUniqueData(session, session)) co_return true;
    if (co_await askToDelete(session, session)) co_return true;
    co_return !co_await hasUniqueData(session, session);  // synchronized meanwhile
}

static Task<> deleteConversations(QObject &, Session &session) {
    const bool deletes = co_await mayDelete(session, session);
    co_await session.service<OpenConversations>().changesApplied();
    if (!deletes) co_return;
    co_await session.service<ChatSessionStore>().clear();
    co_await AiArchiveRepository::endTransfer(session);
    co_await session.service<EncryptedChatMigration>().clear();
}

/// Continues a backup or its restoration. After a failure, the next start tries again.
static Task<> resumeTransfer(QObject &, Session &session) {
    try {
        co_await session.service<AiArchiveRepository>().resume(
            [&session] { return session.service<OpenConversations>().idle(); });
    } catch (const std::exception &) {}
}

/// Provides the assistant to other pages.
void beginAssistant(Session &session) {
    session.runBeforeSignOut([&session] { return deleteConversations(session, session); }, 2min);
    session.service<AiChatSettings>().beforeUse = [&session] {
        return session.service<EncryptedChatMigration>().migrate();
    };
    auto &access = session.service<AssistantAccess>();
    access.busy = [&session] { return session.service<OpenConversations>().isAnyBusy(); };
    access.showAssistantSheet = assistantSheet(session);
    if (session.service<AiChatSettings>().autoSync()) session.service<AiChatSyncController>();
    else if (AiArchiveRepository::isInterrupted(session)) resumeTransfer(session, session).start();
}
