#include "assistant_view_model.h"
#include "ai_chat_settings.h"
#include "ai_usage_stats.h"
#include "session.h"
#include "turn_rows.h"
#include <QUuid>

using namespace std::chrono_literals;

AssistantViewModel::AssistantViewModel(Session &session)
    : ViewModel(Ready), session_(session), store_(session.the<ChatSessionStore>()) {
    drawing_.setSingleShot(true);
    drawing_.setInterval(33ms);  // a reply may grow more often than a screen is drawn
    connect(&drawing_, &QTimer::timeout, this, &AssistantViewModel::showReply);
    silence_.setSingleShot(true);
    silence_.setInterval(60s);
    connect(&silence_, &QTimer::timeout, this,
        [this] { change([](AssistantState &state) { state.slow = true; }); });
    connect(&store_, &ChatSessionStore::changed, this, &AssistantViewModel::showTitle);
    connect(&store_, &ChatSessionStore::merged, this, &AssistantViewModel::readAnew);
    connect(&session.the<AiChatSettings>(), &AiChatSettings::changed, this,
        &AssistantViewModel::heedChoices);

    const auto last = store_.lastConversation();
    switchTo(last ? Conversation{scopeForSessionMeta(*last), last->key}
                  : Conversation{GeneralScope(), "general"});
}

void AssistantViewModel::send(const QString &text, AttachmentDraft *attachments, bool webSearch) {
    const ChatScope scope = next_ && next_->key == state_.sessionId ? next_->scope : state_.scope;
    const Question question{QUuid::createUuid().toString(QUuid::WithoutBraces), text.trimmed(),
        attachments ? attachments->take() : QList<AcceptedAttachment>(), webSearch, scope};
    if (question.text.isEmpty() && question.attachments.isEmpty()) return;
    const bool waits = isBusy();
    queue_ += question;
    if (waits) show();
    else answerAll().start();
}

void AssistantViewModel::stop() {
    if (turn_) turn_->stop();
}

/// Nobody is sent anything any more that the learner no longer agrees to.
void AssistantViewModel::heedChoices() {
    titles_.cancelAll();
    if (!turn_) return;
    const auto &settings = session_.the<AiChatSettings>();
    const AiModel model = modelNamed(*turn_->reply().engine, *turn_->reply().model);
    if (!settings.useAi() || !settings.consentedTo(model)) turn_->stop();
}

/// The conversation may have gone on elsewhere.
void AssistantViewModel::readAnew() {
    if (isBusy()) return;
    messages_ = store_.load(state_.sessionId);
    show();
}

void AssistantViewModel::resend() {
    if (isBusy() || messages_.isEmpty() || changes()) return;
    const auto status = messages_.last().status;
    if (status != ChatMessageStatus::failed && status != ChatMessageStatus::cancelled) return;
    messages_.removeLast();
    messages_ = withDiscardedProposals(messages_);
    [](AssistantViewModel &self) -> Task<> {
        co_await self.answer();
        co_await self.answerAll();
    }(*this)
                                        .start();
}

/// One question after another, each in the conversation in which it was asked. Then the learner
/// goes where they wanted to.
Task<> AssistantViewModel::answerAll() {
    while (!queue_.isEmpty()) co_await take(queue_.takeFirst());
    if (next_) switchTo(*std::exchange(next_, std::nullopt));
}

Task<> AssistantViewModel::take(Question question) {
    change([](AssistantState &state) { state.streaming = true; });
    if (question.scope != state_.scope) switchTo({question.scope, state_.sessionId});
    QList<ChatContentBlock> content;
    if (!question.text.isEmpty()) content += TextBlock{question.text};
    QHash<QString, QByteArray> files;
    for (const AcceptedAttachment &attachment : std::as_const(question.attachments)) {
        const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
        content += attachment.toBlock(id);
        files[id] = attachment.bytes;
    }
    try {
        if (!files.isEmpty()) co_await store_.saveAttachments(state_.sessionId, files);
    } catch (const std::exception &) {
        // The question goes on without them, and says so.
    }
    if (hasUndecidedProposals(messages_)) messages_ = withDiscardedProposals(messages_);
    changes_.remove(state_.sessionId);
    messages_ += newMessage(ChatRole::user, state_.sessionId, content, question.id);
    messages_.last().webSearch = question.webSearch;
    co_await answer();
}

/// Asks the model, and counts it.
static Task<ChatReply> askCounted(AiUsageStats &stats, ChatEngine *engine, ChatTurnRequest question,
    Hear hear, std::stop_token stop) {
    QElapsedTimer clock;
    clock.start();
    stats.recordInferenceStarted(engine->model);
    const ChatReply reply = co_await engine->ask(question, hear, stop);
    if (stop.stop_requested()) stats.recordCancelled(engine->model);
    else if (reply.error) stats.recordInferenceError(engine->model);
    else
        stats.recordInferenceDone(
            engine->model, std::chrono::milliseconds(clock.elapsed()), reply.usage);
    co_return reply;
}

ChatEngine *AssistantViewModel::engineOf(AiModel model) {
    auto &engine = engines_[model];
    if (!engine) engine = std::make_unique<ChatEngine>(session_, model);
    return engine.get();
}

/// Answers the newest question.
Task<> AssistantViewModel::answer() {
    const ChatMessage question = *std::ranges::find(
        messages_.rbegin(), messages_.rend(), ChatRole::user, &ChatMessage::role);
    ChatEngine *engine = engineOf(session_.the<AiChatSettings>().selectedModel());
    auto &stats = session_.the<AiUsageStats>();
    const AskModel ask = [engine, &stats](
                             ChatTurnRequest request, Hear hear, std::stop_token stop) {
        return askCounted(stats, engine, request, hear, stop);
    };
    ChatMessage reply = newMessage(ChatRole::assistant, state_.sessionId, {TextBlock{}});
    reply.status = ChatMessageStatus::streaming;
    reply.engine = providerOf(engine->model);
    reply.model = wireName(engine->model);
    reply.webSearch = question.webSearch;

    turn_ = std::make_unique<AssistantTurn>(session_, ask, messages_, reply);
    connect(turn_.get(), &AssistantTurn::grown, this, [this] {
        if (!drawing_.isActive()) drawing_.start();
    });
    connect(turn_.get(), &AssistantTurn::reached, this, &AssistantViewModel::reach);
    connect(turn_.get(), &AssistantTurn::lookedUp, this, &AssistantViewModel::keep);
    connect(turn_.get(), &AssistantTurn::called, &stats,
        [&stats, model = engine->model](const QString &tool, bool worked) {
            worked ? stats.recordToolCallExecuted(model, tool)
                   : stats.recordToolCallFailed(model, tool);
        });
    change(
        [&](AssistantState &state) { state.streaming = true, state.startedAt = reply.createdAt; });
    reach(AssistantStage::Thinking);
    keep();
    co_await turn_->run(plan());

    messages_ = turn_->rows();
    if (!turn_->changes()->isEmpty()) changes_[state_.sessionId] = turn_->changes();
    turn_.release()->deleteLater();  // it has called us
    silence_.stop();
    keep();
    reply = messages_.last();
    // from here on another conversation may open
    change([](AssistantState &state) { state.streaming = state.slow = false; });
    if (reply.status == ChatMessageStatus::complete) giveTitle(ask, question, reply).start();
}

/// The learner may have stopped the question and gone elsewhere before the server has answered.
Task<TurnPlan> AssistantViewModel::plan() {
    const Conversation here{state_.scope, state_.sessionId};
    const QList<ChatMessage> asked = messages_;
    co_await introduceConversation(session_, here.scope, here.key);
    if (here.key == state_.sessionId) keep();
    else store_.save(here.key, asked).start();
    co_return co_await planTurn(session_, here.scope, here.key, asked);
}

/// Each conversation gets one attempt at a better title than its first.
Task<> AssistantViewModel::giveTitle(AskModel ask, ChatMessage question, ChatMessage reply) {
    const QString key = *reply.sessionId;
    if (question.text().trimmed().isEmpty() || reply.text().trimmed().isEmpty() ||
        !store_.reserveAutomaticTitle(key))
        co_return;
    const auto title = co_await titles_.generate(
        ask, question, reply, store_.resolveLanguage(key, replyLanguage(session_)));
    if (title) store_.completeAutomaticTitle(key, *title);
}

void AssistantViewModel::open(const QString &sessionKey) {
    if (const auto meta = store_.find(sessionKey))
        openSession(scopeForSessionMeta(*meta), sessionKey);
}

/// An empty conversation is as good as a new one.
void AssistantViewModel::openNew() {
    if (messages_.isEmpty() && !isBusy() && kindOf(state_.scope) == ChatScopeKind::general)
        openedByHand_ = true;
    else openSession(GeneralScope(), newSessionKeyFor(GeneralScope(), momentNow()));
}

void AssistantViewModel::openSession(ChatScope scope, QString sessionKey) {
    openedByHand_ = true;
    const Conversation wanted{scope, sessionKey};
    if (isBusy()) next_ = wanted;
    else if (wanted != Conversation{state_.scope, state_.sessionId}) switchTo(wanted);
}

void AssistantViewModel::resumeLastConversation() {
    const auto last = store_.lastConversation();
    if (last && last->key != state_.sessionId && !isBusy() && !openedByHand_)
        switchTo({scopeForSessionMeta(*last), last->key});
}

void AssistantViewModel::switchTo(Conversation next) {
    if (next.key != state_.sessionId || messages_.isEmpty()) {
        messages_ = store_.load(next.key);
        hidden_ = messages_.size();
    }
    change([&](AssistantState &state) {
        state.sessionId = next.key;
        state.scope = next.scope;
        state.scopeKind = wireName(kindOf(next.scope));
    });
    if (const auto *quiz = std::get_if<QuizScope>(&next.scope)) markWord(*quiz);
    introduceConversation(session_, next.scope, next.key).start();
    showTitle();
    show();
}

/// A conversation about a quiz goes from word to word.
void AssistantViewModel::markWord(const QuizScope &quiz) {
    const auto last = std::ranges::find(
        messages_.rbegin(), messages_.rend(), ChatRole::system, &ChatMessage::role);
    if (!quiz.term || (last != messages_.rend() && last->text() == *quiz.term)) return;
    const ChatMessage marker =
        newMessage(ChatRole::system, state_.sessionId, {TextBlock{*quiz.term}});
    messages_ = appendQuizWordMarker(messages_, marker);
    keep();
}

void AssistantViewModel::selectChange(int place, bool wanted) {
    if (!changes() || state_.running) return;
    changes()->select(place, wanted);
    show();
}

void AssistantViewModel::confirmChanges() {
    if (!changes() || isBusy() || changes()->selectedCount() == 0) return;
    if (session_.the<AiChatSettings>().useAi()) carryOut().start();
    else discardChanges();
}

void AssistantViewModel::discardChanges() {
    if (!changes() || isBusy()) return;
    const QString language = replyLanguage(session_);
    messages_ = withDiscardedProposals(messages_);
    decide(language == "ko"    ? "변경을 취소했어요. 실행한 작업은 없어요."
            : language == "ja" ? "変更を取り消しました。何も実行していません。"
                               : "Changes cancelled. No actions were run.");
}

Task<> AssistantViewModel::carryOut() {
    const auto wanted = changes();
    change([](AssistantState &state) { state.running = true, state.settled = 0; });
    connect(wanted.get(), &ProposedChanges::settled, this,
        [this](int count) { change([&](AssistantState &state) { state.settled = count; }); });
    decide(
        co_await wanted->carryOut(store_.resolveLanguage(state_.sessionId, replyLanguage(session_)),
            [&settings = session_.the<AiChatSettings>()] { return settings.useAi(); }));
}

/// The changes are decided upon, and the conversation tells how.
void AssistantViewModel::decide(const QString &outcome) {
    changes_.remove(state_.sessionId);
    messages_ += newMessage(ChatRole::assistant, state_.sessionId, {TextBlock{outcome}});
    keep();
    change([](AssistantState &state) { state.running = false, state.settled = 0; });
    answerAll().start();
}

/// What the disk refuses is tried again with the next change, and the learner hears of it.
void AssistantViewModel::keep() {
    kept_.start();
    show();
    store_.save(state_.sessionId, turn_ ? turn_->rows() : messages_).start();
}

void AssistantViewModel::reach(int stage) {
    silence_.start();
    change([&](AssistantState &state) {
        state.stage = stage;
        state.slow = false;
    });
}

void AssistantViewModel::showTitle() {
    const auto meta = store_.find(state_.sessionId);
    change([&](AssistantState &state) { state.title = meta ? meta->title : QString(); });
}

static TranscriptRow rowOf(TranscriptRowKind::Value kind, const QString &id) {
    TranscriptRow row;
    row.id = id;
    row.kind = kind;
    return row;
}

void AssistantViewModel::show() {
    QList<TranscriptRow> rows = transcriptOf(turn_ ? turn_->rows() : messages_, store_);
    const auto changes = this->changes();
    change([&](AssistantState &state) {
        state.newestId = rows.isEmpty() ? QString() : rows.last().id;
        state.changes = changes ? changes->shown() : QList<ProposedChange>();
        state.incomplete = changes ? changes->incomplete : QString();
    });
    if (changes) rows += rowOf(TranscriptRowKind::Changes, "changes");
    for (const Question &waiting : std::as_const(queue_)) {
        TranscriptRow &row = rows.emplaceBack(rowOf(TranscriptRowKind::Waiting, waiting.id));
        row.text = waiting.text;
        for (const AcceptedAttachment &attachment : waiting.attachments)
            row.attachments.emplaceBack().name = attachment.name;
    }
    hidden_ = std::min(hidden_, std::max<qsizetype>(0, rows.size() - 6));
    rows_.show(rows.sliced(hidden_));
}

void AssistantViewModel::showOlder() {
    if (!hidden_) return;
    hidden_ = std::max<qsizetype>(0, hidden_ - 2);
    show();
}

void AssistantViewModel::showReply() {
    if (!turn_) return;
    silence_.start();
    const auto &all = rows_.all();
    const auto place = std::ranges::find(all, turn_->reply().id, &TranscriptRow::id) - all.begin();
    if (place == all.size()) return;
    TranscriptRow row = all[place];
    row.text = turn_->reply().text();
    rows_.put(place, row);
    if (kept_.hasExpired(5000)) keep();  // a long reply is not lost with the power
}
