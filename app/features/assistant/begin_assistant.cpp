#include "ai_setup_texts.h"
#include "assistant_screen.h"
#include "common_texts.h"
#include "data/auth/leaving_learner.h"
#include "data/local/account_removal.h"
#include "dialogs.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/assistant/archive/ai_chat_sync_controller.h"
#include "features/assistant/encrypted/encrypted_chat_migration.h"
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

/// What has no backup. Unsent questions and attachments never have one.
struct UniqueData {
    bool conversations = false, questions = false, attachments = false;
    bool isEmpty() const { return !conversations && !questions && !attachments; }
};

static Task<UniqueData> uniqueData(QObject &, Session &session) {
    auto &store = session.service<ChatSessionStore>();
    UniqueData found;
    found.conversations = co_await session.service<AiArchiveRepository>().hasMore();
    found.attachments = co_await store.hasAttachments();
    found.questions = store.hasUnsent();
    co_return found;
}

static QString titleOf(
    const AiSetupTexts &texts, const UniqueData &found, const QString &nickname) {
    const bool isNamed = !nickname.isEmpty();
    if (found.conversations)
        return isNamed ? texts.signOutTitleFor(nickname) : texts.signOutTitle();
    if (found.questions)
        return isNamed ? texts.signOutUnsentTitleFor(nickname) : texts.signOutUnsentTitle();
    return isNamed ? texts.signOutAttachmentsTitleFor(nickname) : texts.signOutAttachmentsTitle();
}

static QString messageOf(const AiSetupTexts &texts, const UniqueData &found) {
    if (found.conversations) return texts.signOutBody();
    if (!found.questions) return texts.signOutAttachmentsBody();
    return found.attachments ? texts.signOutUnsentFilesBody() : texts.signOutUnsentBody();
}

/// Somebody else may be at the computer already, or nobody: without an answer, nothing is deleted.
static Task<bool> askToDelete(QObject &, Session &session, UniqueData found) {
    const auto keep = [&session] { session.ui.router.close(&session); };
    QObject::connect(qGuiApp, &QGuiApplication::lastWindowClosed, &session, keep);
    QTimer::singleShot(1min, &session, keep);
    const AiSetupTexts texts(session.ui.texts);
    co_return co_await confirm(session.ui.router,
        {.title = titleOf(texts, found, session.service<LeavingLearner>().nickname),
            .message = messageOf(texts, found),
            .confirmLabel = CommonTexts(session.ui.texts).delete_(),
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
    const UniqueData before = co_await uniqueData(session, session);
    if (before.isEmpty() || co_await askToDelete(session, session, before)) co_return true;
    const UniqueData after = co_await uniqueData(session, session);
    co_return after.isEmpty();  // synchronized meanwhile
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
    else if (AiArchiveRepository::isInterrupted(session)) resumeTransfer(session, session).detach();
}
