#include "assistant_view_model.h"
#include "assistant_texts.h"
#include "features/assistant/conversations/stored_message.h"
#include "quiz_texts.h"
#include "session.h"
#include "ui.h"
#include "wordbooks_texts.h"
#include "words_texts.h"

AssistantViewModel::AssistantViewModel(Session &session)
    : AssistantViewModel(session, GeneralScope(), newSessionKeyFor(GeneralScope(), momentNow())) {
    resumeLastConversation();
}

AssistantViewModel::AssistantViewModel(
    Session &session, const ChatScope &scope, const QString &sessionKey)
    : ViewModel(Ready),
      session_(session),
      store_(session.service<ChatSessionStore>()),
      all_(session.service<OpenConversations>()) {
    connect(&store_, &ChatSessionStore::changed, this, &AssistantViewModel::showState);
    connect(&session.ui.texts, &Texts::changed, this, &AssistantViewModel::show);
    connect(&all_, &OpenConversations::asked, this, [this](const QString &key) {
        openedByHand_ = false;
        awaited_ = key == open_->key;
    });
    switchTo(scope, sessionKey);
}

void AssistantViewModel::send(const QString &text, AttachmentDraft *attachments, bool webSearch) {
    open_->send(text, attachments ? attachments->take() : QList<AcceptedAttachment>(), webSearch);
}

QList<QUrl> AssistantViewModel::filesAskedWith(const QString &message) const {
    QList<ChatContentBlock> asked;
    for (const ChatMessage &row : open_->messages()) {
        if (row.role == ChatRole::user) asked = row.content;
        if (row.id == message) break;
    }
    if (std::ranges::any_of(asked, isAttachmentLabel))
        session_.ui.warn(AssistantTexts(session_.ui.texts).attachmentElsewhere());
    QList<QUrl> files;
    for (const ChatContentBlock &block : std::as_const(asked)) {
        const QString id = attachmentId(block);
        if (id.isEmpty()) continue;
        files += store_.urlOf(open_->key, id);
        if (const auto *file = std::get_if<FileBlock>(&block))
            files.last().setFragment(file->name.value_or(""));
    }
    return files;
}

void AssistantViewModel::open(const QString &sessionKey) {
    const auto meta = store_.find(sessionKey);
    meta ? openSession(all_.scopeOf(*meta), sessionKey) : openNew();
}

/// Reuses the current conversation if it is empty.
void AssistantViewModel::openNew() {
    openedByHand_ = true;
    if (rows_.all().isEmpty() && !isBusy() && kindOf(open_->scope()) == ChatScopeKind::general)
        return;
    switchTo(GeneralScope(), newSessionKeyFor(GeneralScope(), momentNow()));
}

void AssistantViewModel::openSession(ChatScope scope, QString sessionKey) {
    openedByHand_ = true;
    if (sessionKey != open_->key || scope != open_->scope()) switchTo(scope, sessionKey);
}

void AssistantViewModel::resumeLastConversation() {
    if (std::exchange(awaited_, awaited_ && isBusy()) || open_->changes()) return;
    const auto last = store_.lastConversation();
    if (last && last->key != open_->key && !openedByHand_) switchTo(all_.scopeOf(*last), last->key);
}

void AssistantViewModel::switchTo(const ChatScope &scope, const QString &key) {
    if (!open_ || open_->key != key) {
        if (open_) open_->disconnect(this);
        open_ = all_.at(scope, key);
        hidden_ = std::numeric_limits<qsizetype>::max();
        connect(open_.get(), &Conversation::changed, this, [this] { show(); });
        connect(open_.get(), &Conversation::progressed, this, &AssistantViewModel::showState);
        connect(open_.get(), &Conversation::grown, this, [this] {
            if (!throttle_.isActive()) throttle_.start();
        });
    }
    open_->enter(scope);
    show();
}

static TranscriptRow rowOf(TranscriptRowKind::Value kind, const QString &id) {
    TranscriptRow row;
    row.id = id;
    row.kind = kind;
    return row;
}

void AssistantViewModel::show() {
    const QList<TranscriptRow> said = transcriptOf(open_->messages(), store_);
    state_.newestId = said.isEmpty() ? QString() : said.last().id;
    showState();
    showRows(said);
}

/// The first row of the next older page: a few rows, or a single long one.
static qsizetype olderThan(const QList<TranscriptRow> &rows, qsizetype place) {
    place = std::min(place, rows.size());
    const qsizetype few = std::max<qsizetype>(0, place - 6);
    for (qsizetype letters = 0; place > few && letters < 4000; letters += rows[place].text.size())
        --place;
    return place;
}

/// Where the next turn begins.
static qsizetype endOfTurn(const QList<TranscriptRow> &rows, const QString &question) {
    const auto asked = std::ranges::find(rows, question, &TranscriptRow::message);
    return std::find_if(asked, rows.end(), [&](const TranscriptRow &row) {
        return row.kind == TranscriptRowKind::WordMarker ||
            (row.kind == TranscriptRowKind::Question && row.message != question);
    }) - rows.begin();
}

void AssistantViewModel::showRows(QList<TranscriptRow> rows, bool older) {
    if (const auto *changes = open_->changes()) {
        const qsizetype place = endOfTurn(rows, changes->question);
        rows.insert(place, rowOf(TranscriptRowKind::Changes, "changes " + changes->question));
        hidden_ = std::min(hidden_, place);  // the learner can always get there
        if (open_->isContinued()) rows += rowOf(TranscriptRowKind::ChangesAbove, "changes above");
    }
    for (TranscriptRow &row : transcriptOf(open_->waiting(), store_)) {
        row.kind = TranscriptRowKind::Waiting;
        row.held = open_->isHeld(row.message);
        rows += row;
    }
    hidden_ = std::min(hidden_, olderThan(rows, older ? hidden_ : rows.size()));
    rows_.show(rows.sliced(hidden_));
    emit wholeChanged();
}

void AssistantViewModel::showOlder() {
    if (hidden_) showRows(transcriptOf(open_->messages(), store_), true);
}

/// The name of a conversation without a title.
static QString nameOf(const Texts &texts, const ChatScope &scope) {
    switch (kindOf(scope)) {
    case ChatScopeKind::word: return WordsTexts(texts).title();
    case ChatScopeKind::wordbook: return WordbooksTexts(texts).title();
    case ChatScopeKind::quiz: return QuizTexts(texts).title();
    case ChatScopeKind::general: return AssistantTexts(texts).sessionTitleGeneral();
    }
    return {};
}

void AssistantViewModel::showState() {
    AssistantState state = open_->state();
    const auto meta = store_.find(open_->key);
    state.title = meta ? meta->title : nameOf(session_.ui.texts, open_->scope());
    state.newestId = state_.newestId;
    state.replyArrived = state.sessionId == state_.sessionId && !state.streaming &&
        (state_.streaming ? hasNewReply() : state_.replyArrived);
    state.awaitedElsewhere = open_->isAwaitedElsewhere();
    state.unreadable = open_->isUnreadable();
    if (const auto *changes = open_->changes()) {
        state.changes = changes->shown();
        state.continued = open_->isContinued();
        state.incomplete = changes->incomplete;
    }
    change([&](AssistantState &shown) { shown = state; });
}

/// Whether the last message is a complete reply.
bool AssistantViewModel::hasNewReply() const {
    const auto &rows = rows_.all();
    const auto newest = std::ranges::find(rows, state_.newestId, &TranscriptRow::id);
    return newest != rows.end() && newest->kind == TranscriptRowKind::Reply &&
        (newest->status == ReplyStatus::Complete || newest->status == ReplyStatus::Truncated);
}

/// The cost doesn't depend on the length of the conversation, unless the reply needs another row.
void AssistantViewModel::showReply() {
    const std::optional<ChatMessage> reply = open_->growing();
    if (!reply) return;
    const QList<TranscriptRow> rows = rowsOf(*reply, store_);
    const auto &all = rows_.all();
    const auto isPart = [&](const TranscriptRow &row) { return row.message == reply->id; };
    const auto from = std::ranges::find_if(all, isPart),
               to = std::find_if_not(from, all.end(), isPart);
    if (from == to) return;
    if (to - from != rows.size()) return show();
    const auto first = from - all.begin();
    for (qsizetype i = 0; i < rows.size(); ++i) {
        TranscriptRow row = all[first + i];
        if (row.text == rows[i].text && row.whole == rows[i].whole) continue;
        row.text = rows[i].text;
        row.whole = rows[i].whole;
        row.webSources = rows[i].webSources;
        rows_.replaceAt(first + i, row);
    }
}
