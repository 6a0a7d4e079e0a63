#include "chat_sessions.h"
#include "assistant_texts.h"
#include "common_texts.h"
#include "dialogs.h"
#include "session.h"

ChatSessions::ChatSessions(Session &session)
    : ViewModel(Ready), store_(session.service<ChatSessionStore>()), ui_(session.ui) {
    const auto show = [this] {
        QList<ChatSessionMeta> begun = store_.sessionIndex();
        begun.removeIf([](const ChatSessionMeta &each) { return each.messageCount == 0; });
        publish({begun});
    };
    connect(&store_, &ChatSessionStore::changed, this, show);
    show();
}

Task<> ChatSessions::askForTitle(QString key) {
    const auto session = store_.find(key);
    if (!session) co_return;
    const auto texts = ui_.texts.assistant();
    const auto title = co_await prompt(ui_.router,
        {.title = texts.sessionRenameTitle(),
            .hint = texts.sessionRenameHint(),
            .initialValue = session->title,
            .confirmLabel = ui_.texts.common().save(),
            .confirmKey = "assistant-session-rename-save",
            .fieldKey = "assistant-session-rename-input",
            .maximumLength = 50,
            .cancelKey = "assistant-session-rename-cancel"});
    if (title) store_.renameSession(key, *title);
}
