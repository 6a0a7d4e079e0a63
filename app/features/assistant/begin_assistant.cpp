#include "ai_chat_settings.h"
#include "ai_chat_sync_controller.h"
#include "ai_setup_texts.h"
#include "assistant_screen.h"
#include "dialogs.h"
#include "encrypted_chat_migration.h"
#include "settings_texts.h"
#include "ui.h"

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

/// Asks for confirmation if there are conversations without a backup, or attachments, which are
/// only on this device.
static Task<bool> maySignOut(
    QObject &, Session &session, std::optional<QEventLoopLocker> &running) {
    if (session.service<AiChatSettings>().autoSync())
        co_await waitWithTimeout(session, 3s, session.service<AiChatSyncController>().syncNow());
    const bool hasTexts = co_await session.service<AiArchiveRepository>().hasMore();
    if (!hasTexts && !co_await session.service<ChatSessionStore>().hasAttachments()) co_return true;
    running.reset();  // nobody could answer without a window
    const AiSetupTexts texts = session.ui.texts.aiSetup();
    co_return co_await confirm(session.ui.router,
        {.title = hasTexts ? texts.signOutTitle() : texts.signOutAttachmentsTitle(),
            .message = hasTexts ? texts.signOutBody() : texts.signOutAttachmentsBody(),
            .confirmLabel = session.ui.texts.settings().signOut(),
            .iconName = "log-out",
            .destructive = true});
}

/// Continues a backup or its restoration. After a failure, the next start tries again.
static Task<> resumeTransfer(QObject &, Session &session) {
    try {
        co_await session.service<AiArchiveRepository>().resume(
            [&session] { return session.service<OpenConversations>().idle(); });
    } catch (const std::exception &) {}
}

/// Provides the assistant to other pages. Conversations are deleted from this device at the
/// sign-out.
void beginAssistant(Session &session) {
    session.runBeforeSignOut([&session] { return session.service<ChatSessionStore>().clear(); });
    session.runBeforeSignOut([&session] { return AiArchiveRepository::endTransfer(session); });
    session.runBeforeSignOut(
        [&session] { return session.service<EncryptedChatMigration>().clear(); });
    session.service<AiChatSettings>().beforeUse = [&session] {
        return session.service<EncryptedChatMigration>().migrate();
    };
    auto &access = session.service<AssistantAccess>();
    access.busy = [&session] { return session.service<OpenConversations>().isAnyBusy(); };
    access.showAssistantSheet = assistantSheet(session);
    access.maySignOut = [&session](auto &running) { return maySignOut(session, session, running); };
    if (session.service<AiChatSettings>().autoSync()) session.service<AiChatSyncController>();
    else if (AiArchiveRepository::isInterrupted(session)) resumeTransfer(session, session).start();
}
