#include "conversations_view_model.h"
#include "assistant_texts.h"
#include "common_texts.h"
#include "core/japanese.h"
#include "dialogs.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/assistant/archive/ai_backup_repository.h"
#include "features/assistant/archive/ai_chat_sync_controller.h"
#include "session.h"

ConversationsViewModel::ConversationsViewModel(Session &session, const QString &current)
    : ViewModel(Ready),
      store_(session.service<ChatSessionStore>()),
      archive_(session.service<AiArchiveRepository>()),
      sync_(session.service<AiChatSyncController>()),
      ui_(session.ui) {
    state_.current = current;
    connect(&store_, &ChatSessionStore::changed, this, &ConversationsViewModel::read);
    connect(&archive_, &AiArchiveRepository::transferChanged, this, &ConversationsViewModel::read);
    connect(&sync_, &AiChatSyncController::changed, this, &ConversationsViewModel::show);
    read();
    if (!session.service<AiChatSettings>().autoSync())
        askBackup(session.service<AiBackupRepository>()).detach();
}

/// Without synchronization, another device may have more.
Task<> ConversationsViewModel::askBackup(AiBackupRepository &backup) {
    try {
        backedUp_ = (co_await backup.info()).sessionCount;
        read();
    } catch (const std::exception &) {
        // optional
    }
}

void ConversationsViewModel::select(const QString &kind) {
    state_.kind = kind;
    show();
    rows_.show(selected_);
}

void ConversationsViewModel::search(const QString &title) {
    sought_ = searchKey(title);
    select(state_.kind);
}

/// Not immediately, since the list may be in its layout.
void ConversationsViewModel::showArrivals() {
    QMetaObject::invokeMethod(this, [this] { rows_.show(selected_); }, Qt::QueuedConnection);
}

void ConversationsViewModel::read() {
    all_ = store_.sessionIndex();
    show();
}

void ConversationsViewModel::show() {
    QList<ConversationGroup> groups{
        {.kind = "general"}, {.kind = "word"}, {.kind = "wordbook"}, {.kind = "quiz"}};
    const auto isListed = [this](const ChatSessionMeta &meta) {
        const bool inGroup =
            state_.kind.isEmpty() ? !sought_.isEmpty() : meta.scopeKind == state_.kind;
        return inGroup && searchKey(meta.title).contains(sought_);
    };
    int count = 0;
    selected_.clear();
    for (const ChatSessionMeta &meta : std::as_const(all_)) {
        const auto group = std::ranges::find(groups, meta.scopeKind, &ConversationGroup::kind);
        if ((!meta.messageCount && !meta.unsent) || group == groups.end()) continue;
        ++count;
        ++group->count;
        group->unsent |= meta.unsent;
        group->undecided |= meta.undecided;
        group->current |= meta.key == state_.current;
        if (isListed(meta)) selected_ += meta;
    }
    groups.removeIf([](const ConversationGroup &group) { return !group.count; });
    rows_.show(inPlace());
    const bool mayRestore = !archive_.transfer() &&
        backedUp_ > std::ranges::count_if(all_, &ChatSessionMeta::messageCount);
    const auto current = std::ranges::find(selected_, state_.current, &ChatSessionMeta::key);
    change([&](ConversationsState &state) {
        state.groups = groups;
        state.count = count;
        state.syncing = sync_.status() == AiChatSyncController::Syncing;
        state.backedUp = mayRestore ? backedUp_ : 0;
        state.place = current == selected_.end() ? 0 : int(current - selected_.begin());
    });
}

/// The rows that are shown, and below them those that are older than all of them.
QList<ChatSessionMeta> ConversationsViewModel::inPlace() const {
    QHash<QString, qsizetype> places;
    for (qsizetype i = 0; i < selected_.size(); ++i) places[selected_[i].key] = i;
    QList<ChatSessionMeta> rows;
    qsizetype older = 0;
    for (const ChatSessionMeta &shown : rows_.all()) {
        const qsizetype place = places.value(shown.key, -1);
        if (place < 0) continue;  // deleted
        rows += selected_[place];
        older = std::max(older, place + 1);
    }
    return rows + selected_.mid(older);
}

Task<> ConversationsViewModel::askForTitle(QString key) {
    const auto session = store_.find(key);
    if (!session) co_return;
    const AssistantTexts texts(ui_.texts);
    const auto title = co_await prompt(ui_.router,
        {.title = texts.sessionRenameTitle(),
            .hint = texts.sessionRenameHint(),
            .initialValue = session->title,
            .confirmLabel = CommonTexts(ui_.texts).save(),
            .confirmKey = "assistant-session-rename-save",
            .fieldKey = "assistant-session-rename-input",
            .maximumLength = 50,
            .cancelKey = "assistant-session-rename-cancel"});
    if (title) store_.renameSession(key, *title);
}
