#include "chat_sessions.h"
#include "assistant_texts.h"
#include "common_texts.h"
#include "dialogs.h"
#include "session.h"

ChatSessions::ChatSessions(Session &session, const QString &current)
    : ViewModel(Ready), store_(session.service<ChatSessionStore>()), ui_(session.ui) {
    state_.current = current;
    connect(&store_, &ChatSessionStore::changed, this, &ChatSessions::read);
    read();
}

void ChatSessions::select(const QString &kind) {
    state_.kind = kind;
    show();
}

void ChatSessions::read() {
    all_ = store_.sessionIndex();
    show();
}

void ChatSessions::show() {
    QList<ChatSessionGroup> groups{
        {.kind = "general"}, {.kind = "word"}, {.kind = "wordbook"}, {.kind = "quiz"}};
    QList<ChatSessionMeta> selected;
    for (const ChatSessionMeta &meta : std::as_const(all_)) {
        const auto group = std::ranges::find(groups, meta.scopeKind, &ChatSessionGroup::kind);
        if (!meta.messageCount || group == groups.end()) continue;
        ++group->count;
        group->current |= meta.key == state_.current;
        if (meta.scopeKind == state_.kind) selected += meta;
    }
    groups.removeIf([](const ChatSessionGroup &group) { return !group.count; });
    rows_.show(selected);
    change([&](ChatSessionsState &state) { state.groups = groups; });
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
