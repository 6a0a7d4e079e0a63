#include "conversation.h"
#include "assistant_error.h"
#include "assistant_texts.h"
#include "common_texts.h"
#include "core/json/codec.h"
#include "domain/text/letters.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/ai/usage/ai_usage_stats.h"
#include "features/assistant/replies/normalized_markdown.h"
#include "reply_phrases.h"
#include "session.h"
#include "turn_rows.h"
#include "ui.h"
#include <QUuid>

static QString newId() { return QUuid::createUuid().toString(QUuid::WithoutBraces); }

Conversation::Conversation(Session &session, ChatScope scope, const QString &key)
    : key(key),
      session_(session),
      store_(session.service<ChatSessionStore>()),
      scope_(std::move(scope)),
      messages_(store_.load(key)),
      work_(session, key) {
    state_.sessionId = key;
    connect(&store_, &ChatSessionStore::merged, this, [this](const QString &merged) {
        if (merged == this->key) reload();
    });
    connect(&session.service<AiChatSettings>(), &AiChatSettings::changed, this,
        &Conversation::applySettings);
    const auto ended = work_.restoreChanges(messages_);
    if (ended && ended->outcome) insertOutcome(ended->question, *ended->outcome);
    else if (ended) reject(ended->question);
    const bool isReplyRestored = work_.restoreUnanswered(messages_, scope_);
    if (rejectDeleted() || ended || isReplyRestored) save();
}

/// The window closes or the session ends.
Conversation::~Conversation() { work_.save(); }

/// Whether the scope doesn't say which card of the quiz it is about, as that of a stored
/// conversation.
static bool lacksCard(const ChatScope &scope) {
    const auto *quiz = std::get_if<QuizScope>(&scope);
    return quiz && !quiz->term && !quiz->summary;
}

void Conversation::enter(ChatScope scope) {
    scope_ = std::move(scope);
    if (lacksCard(scope_)) scope_ = scopeAbout(markedQuizWord(), scope_);
    progress([&](AssistantState &state) { state.scope = scope_; });
    if (!isBusy() && !work_.changes && !canResend() && markQuizWord(scope_)) save();
    if (kindOf(scope_) != ChatScopeKind::general)
        introduceConversation(session_, scope_, key).detach();
}

QList<ChatMessage> Conversation::waiting() const {
    QList<ChatMessage> messages;
    for (const Question &question : work_.queue.all()) messages += question.message;
    return messages;
}

bool Conversation::isHeld(const QString &id) const {
    return std::ranges::any_of(work_.queue.all(),
        [&](const Question &question) { return question.held && question.message.id == id; });
}

void Conversation::send(
    const QString &text, const QList<AcceptedAttachment> &attachments, bool webSearch) {
    QList<ChatContentBlock> content;
    if (!text.trimmed().isEmpty()) content += TextBlock{text.trimmed()};
    QHash<QString, QByteArray> files;
    QList<QUrl> originals;
    for (const AcceptedAttachment &attachment : attachments) {
        originals += attachment.source;
        const QString id = newId();
        content += attachment.toBlock(id);
        files[id] = attachment.bytes;
    }
    if (content.isEmpty()) return;
    ChatMessage question = newMessage(ChatRole::user, key, content);
    question.webSearch = webSearch;
    if (!files.isEmpty()) file(files).detach();
    const Question next{question, scope_, false, originals};
    isBusy() ? work_.queue.append(next) : work_.queue.prepend(next);
    emit asked();
    if (!isBusy()) return runQueue().detach();
    work_.save();
    emit changed();
}

/// The question doesn't wait for it: until the files are written, they are in memory.
Task<> Conversation::file(QHash<QString, QByteArray> files) {
    try {
        co_await store_.saveAttachments(key, files);
        emit changed();
    } catch (const std::exception &) {}
}

void Conversation::sendWaiting(const QString &id) {
    if (!isBusy() && work_.queue.release(id)) runQueue().detach();
}

QList<QUrl> Conversation::withdraw(const QString &id) {
    const auto question = work_.queue.take(id);
    work_.save();
    emit changed();
    return question ? question->files : QList<QUrl>();
}

void Conversation::stop() {
    work_.queue.holdAll();
    if (work_.turn) work_.turn->stop();
}

/// Stops requests to a provider after the consent was revoked.
void Conversation::applySettings() {
    titles_.cancelAll();
    if (!work_.turn) return;
    const AiModel model = modelNamed(*work_.turn->reply().engine, *work_.turn->reply().model);
    if (!session_.service<AiChatSettings>().consentedTo(model)) work_.turn->stop();
}

/// Another device may have continued the conversation. Proposed changes stay, unless it has decided
/// on them or replaced the reply.
void Conversation::reload() {
    if (isBusy()) return;
    const QList<ChatMessage> before = std::exchange(messages_, store_.load(key));
    const QString proposedFor = work_.changes ? work_.changes->question : QString();
    if (lastAnswer(messages_, proposedFor) == lastAnswer(before, proposedFor))
        return rejectDeleted() ? save() : emit changed();
    work_.changes.reset();
    save();
    runQueue().detach();
}

/// Whether the latest question has no reply.
bool Conversation::canResend() const {
    return !messages_.isEmpty() &&
        (messages_.last().status == ChatMessageStatus::failed ||
            messages_.last().status == ChatMessageStatus::cancelled);
}

bool Conversation::isContinued() const {
    return work_.changes && work_.changes->question != newestQuestion(messages_);
}

bool Conversation::isAwaitedElsewhere() const {
    const bool isHere = work_.changes && !isContinued();
    return !isBusy() && !isHere && hasUndecidedProposals(messages_);
}

bool Conversation::isUnreadable() const {
    const auto record = store_.record(key);
    return record && record->count && fromFirstQuestion(messages()).isEmpty();
}

/// Whether another device has sent the latest question with a picture or file.
bool Conversation::lacksAttachment() const {
    const auto question = std::ranges::find(messages_, newestQuestion(messages_), &ChatMessage::id);
    return std::ranges::any_of(question->content, isAttachmentLabel);
}

void Conversation::resend() {
    if (isBusy() || !canResend()) return;
    const AssistantTexts texts(session_.ui.texts);
    if (work_.changes) return session_.ui.warn(texts.changesUndecided());
    if (lacksAttachment()) return session_.ui.warn(texts.attachmentElsewhere());
    messages_ = withoutProposals(messages_);
    retry(messages_.takeLast()).detach();
}

/// Before the next question. Changes that a stopped reply has proposed were never offered, so the
/// model may propose them again.
void Conversation::concludeProposals() {
    if (work_.changes) reject(std::exchange(work_.changes, nullptr)->question);
    if (hasUndecidedProposals(messages_))
        reject(newestQuestion(messages_), ReplyPhrases{language()}.changesGivenUp());
    else if (canResend()) messages_ = withoutProposals(messages_);
}

Task<> Conversation::retry(ChatMessage earlier) {
    co_await runTurn(scopeAbout(markedQuizWord(), scope_), earlier);
    if (mayContinue()) co_await runQueue();
}

Task<> Conversation::runQueue() {
    while (work_.queue.hasNext()) {
        co_await ask(work_.queue.takeNext());
        if (!mayContinue()) break;
    }
}

/// Remembers whether the provider accepts the learner's key, which decides how to go on.
static void noteKey(ByokKeyStorage &keys, const ChatMessage &reply) {
    using enum InferFailure;
    const bool refused =
        std::ranges::any_of(QList{authRejected, permissionDenied, modelUnavailable},
            [&](InferFailure failure) { return reply.errorCode == engineFailureCode(failure); });
    if (refused || reply.status == ChatMessageStatus::complete)
        keys.noteRefusal(*reply.engine, refused);
}

/// Whether the queue continues after the latest reply. The next question would discard proposed
/// changes before the learner has seen them, take the place of the rest of a reply that was cut
/// off, and fail too if the reason isn't the question itself.
bool Conversation::mayContinue() const {
    using enum InferFailure;
    static const QList lasting{keyMissing, authRejected, permissionDenied, regionUnsupported,
        modelUnavailable, quotaExhausted, rateLimited, overloaded, network, timeout,
        serverUnreachable};
    const ChatMessage &reply = messages_.last();
    return !work_.changes && reply.status != ChatMessageStatus::truncated &&
        std::ranges::none_of(lasting,
            [&](InferFailure failure) { return reply.errorCode == engineFailureCode(failure); });
}

/// Messages are sorted by their time, but the clocks of the learner's devices may differ.
static Moment timeAfter(const QList<ChatMessage> &messages) {
    Moment time = momentNow();
    for (const ChatMessage &message : messages)
        time = std::max(time, message.createdAt.moment() + std::chrono::microseconds(1));
    return time;
}

Task<> Conversation::ask(Question question) {
    progress([](AssistantState &state) { state.streaming = true; });
    concludeProposals();
    markQuizWord(question.scope);
    question.message.createdAt = timeAfter(messages_);
    messages_ += question.message;
    co_await runTurn(question.scope);
}

/// Sends a request and records it in the usage statistics.
static Task<ChatReply> askCounted(AiUsageStats &stats, ChatEngine *engine, ChatTurnRequest question,
    TextCallback onText, std::stop_token stop) {
    QElapsedTimer clock;
    clock.start();
    stats.recordInferenceStarted(engine->model);
    const ChatReply reply = co_await engine->ask(question, onText, stop);
    if (stop.stop_requested()) stats.recordCancelled(engine->model);
    else if (reply.error) stats.recordInferenceError(engine->model);
    else
        stats.recordInferenceDone(
            engine->model, std::chrono::milliseconds(clock.elapsed()), reply.usage);
    co_return reply;
}

static AskModel countedRequests(AiUsageStats &stats, ChatEngine *engine) {
    return [&stats, engine](ChatTurnRequest question, TextCallback onText, std::stop_token stop) {
        return askCounted(stats, engine, question, onText, stop);
    };
}

ChatEngine *Conversation::engineOf(AiModel model) {
    auto &engine = engines_[model];
    if (!engine) engine = std::make_unique<ChatEngine>(session_, model);
    return engine.get();
}

/// Generates the reply to the latest question. It replaces that of an earlier attempt.
Task<> Conversation::runTurn(ChatScope scope, ChatMessage earlier) {
    const ChatMessage question =
        *std::ranges::find(messages_, newestQuestion(messages_), &ChatMessage::id);
    ChatEngine *engine = engineOf(session_.service<AiChatSettings>().selectedModel());
    const AskModel ask = countedRequests(session_.service<AiUsageStats>(), engine);
    startTurn(engine->model, ask, question.webSearch, earlier);
    introduceConversation(session_, scope, key).detach();
    co_await work_.turn->run(planTurn(session_, scope, key, messages_));
    const ChatMessage reply = finishTurn();
    if (reply.status == ChatMessageStatus::complete) titling_ = generateTitle(ask, question, reply);
}

void Conversation::startTurn(AiModel model, AskModel ask, bool webSearch, ChatMessage earlier) {
    ChatMessage reply = newMessage(ChatRole::assistant, key, {TextBlock{}});
    reply.status = ChatMessageStatus::streaming;
    reply.engine = providerOf(model);
    reply.model = wireName(model);
    reply.webSearch = webSearch;

    work_.turn = std::make_unique<AssistantTurn>(session_, ask, messages_, reply, earlier);
    connect(work_.turn.get(), &AssistantTurn::grown, this, &Conversation::grow);
    connect(work_.turn.get(), &AssistantTurn::reached, this, &Conversation::reach);
    connect(work_.turn.get(), &AssistantTurn::toolResultsAdded, this, &Conversation::save);
    auto &stats = session_.service<AiUsageStats>();
    connect(work_.turn.get(), &AssistantTurn::called, &stats,
        [&stats, model](const QString &tool, bool worked) {
            worked ? stats.recordToolCallExecuted(model, tool)
                   : stats.recordToolCallFailed(model, tool);
        });
    progress([&](AssistantState &state) {
        state.streaming = true;
        state.startedAt = reply.createdAt;
        state.outcome.clear();
    });
    reach(AssistantStage::Thinking);
    save();
}

/// Returns the reply.
ChatMessage Conversation::finishTurn() {
    messages_ = work_.turn->rows();
    if (!work_.turn->changes()->isEmpty())
        work_.changes = work_.turn->changes(), work_.changes->question = newestQuestion(messages_);
    work_.turn.release()->deleteLater();  // deleted later, since one of its functions is calling us
    stallTimer_.stop();
    save();
    const ChatMessage reply = messages_.last();
    noteKey(session_.service<ByokKeyStorage>(), reply);
    progress([&](AssistantState &state) {
        state.streaming = work_.queue.hasNext() && mayContinue();
        state.slow = false;
    });
    return reply;
}

/// Generates a title. Only one attempt per conversation.
Task<> Conversation::generateTitle(AskModel ask, ChatMessage question, ChatMessage reply) {
    if (question.text().trimmed().isEmpty() || reply.text().trimmed().isEmpty() ||
        !store_.reserveAutomaticTitle(key))
        co_return;
    const auto title = co_await titles_.generate(ask, question, reply, language());
    if (title) store_.completeAutomaticTitle(key, *title);
}

/// Adds a marker if the question is about another quiz card than the previous one.
bool Conversation::markQuizWord(const ChatScope &scope) {
    const auto word = quizWordOf(scope);
    if (!word || word == markedQuizWord()) return false;
    messages_ =
        appendQuizWordMarker(messages_, newMessage(ChatRole::system, key, {TextBlock{*word}}));
    return true;
}

std::optional<QString> Conversation::markedQuizWord() const {
    const auto last = std::ranges::find(
        messages_.rbegin(), messages_.rend(), ChatRole::system, &ChatMessage::role);
    return last == messages_.rend() ? std::nullopt : std::optional(last->text());
}

void Conversation::selectChange(int place, bool wanted) {
    if (!work_.changes || state_.running) return;
    work_.changes->select(place, wanted);
    work_.save();
    emit changed();
}

void Conversation::confirmChanges() {
    if (!work_.changes || isBusy() || work_.changes->selectedCount() == 0) return;
    if (session_.service<AiChatSettings>().useAi()) applyChanges().detach();
    else discardChanges();
}

void Conversation::discardChanges() {
    if (!work_.changes || isBusy()) return;
    messages_ = withDiscardedProposals(messages_, work_.changes->question);
    finishChanges(nothingChanged());
}

/// Tells the model and other devices that the changes won't be made.
void Conversation::reject(const QString &question, const QString &outcome) {
    messages_ = withDiscardedProposals(messages_, question);
    insertOutcome(question, outcome.isEmpty() ? nothingChanged() : outcome);
}

/// Inserts the result of proposed changes after the turn of that question.
void Conversation::insertOutcome(const QString &question, const QString &outcome) {
    const auto asked = std::ranges::find(messages_, question, &ChatMessage::id);
    const auto next = std::find_if(asked, messages_.end(), [&](const ChatMessage &row) {
        return row.role == ChatRole::system || (row.role == ChatRole::user && row.id != question);
    });
    messages_.insert(next, newMessage(ChatRole::assistant, key, {TextBlock{markdownOf(outcome)}}));
}

QString Conversation::language() const {
    return store_.resolveLanguage(key, replyLanguage(session_));
}

/// The outcome of proposed changes that were not applied.
QString Conversation::nothingChanged() const { return ReplyPhrases{language()}.changesCancelled(); }

Task<> Conversation::applyChanges() {
    const auto wanted = work_.changes;
    progress([](AssistantState &state) {
        state.running = true;
        state.settled = 0;
        state.outcome.clear();
    });
    connect(wanted.get(), &ProposedChanges::begun, this, [this] { work_.save(); });
    connect(wanted.get(), &ProposedChanges::settled, this, [this](int count) {
        progress([&](AssistantState &state) { state.settled = count; });
        work_.saveSoon();
    });
    QString outcome;
    try {
        outcome = co_await wanted->apply(language(),
            [&settings = session_.service<AiChatSettings>()] { return settings.useAi(); });
    } catch (const std::exception &) { co_return postponeChanges(); }
    finishChanges(outcome);
}

/// Without a connection, the changes continue to wait for the learner.
void Conversation::postponeChanges() {
    work_.changes->disconnect(this);
    work_.save();
    progress([this](AssistantState &state) {
        state.running = false;
        state.outcome = CommonTexts(session_.ui.texts).offline();
    });
    reload();  // with what has arrived meanwhile
}

/// Adds the result of the changes and continues with the queue.
void Conversation::finishChanges(const QString &outcome) {
    insertOutcome(std::exchange(work_.changes, nullptr)->question, outcome);
    if (!work_.queue.hasNext()) markQuizWord(scope_);
    save();
    progress([&](AssistantState &state) {
        state.running = false;
        state.settled = 0;
        state.outcome = outcome;
    });
    runQueue().detach();
}

/// The initial title of a general conversation: its first question.
static QString firstTitle(const ChatScope &scope, const QList<ChatMessage> &messages) {
    const auto question = std::ranges::find(messages, ChatRole::user, &ChatMessage::role);
    return kindOf(scope) == ChatScopeKind::general && question != messages.end()
        ? firstWords(question->text().simplified(), 40)
        : QString();
}

/// Saves the conversation, which appears in the list from its first question on. Failed writes are
/// retried with the next change, and reported to the learner.
void Conversation::save() {
    emit changed();
    if (fromFirstQuestion(messages()).isEmpty()) return;
    const QList<ChatMessage> all = messages();
    store_.ensureSession(key, kindOf(scope_), firstTitle(scope_, all), sessionEntityIdFor(scope_));
    store_.save(key, all).detach();
    work_.save();
}

void Conversation::reach(int stage) {
    stallTimer_.start();
    progress([&](AssistantState &state) {
        state.stage = stage;
        state.slow = false;
    });
}

void Conversation::grow() {
    stallTimer_.start();
    emit grown();
    work_.saveEverySecond();
}

/// Rejects proposed changes that were deleted at a sign-out, if the conversation has returned
/// without saying so.
bool Conversation::rejectDeleted() {
    const QString question = newestQuestion(messages_);
    const bool deleted =
        !work_.changes && hasUndecidedProposals(messages_) && store_.isProposalDeleted(question);
    if (deleted) reject(question);
    return deleted;
}
