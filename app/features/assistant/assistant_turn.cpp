#include "assistant_turn.h"
#include "assistant_error.h"
#include "core/waiting.h"
#include "data/http/api_failure.h"
#include "features/assistant/prompts/system_prompt.h"
#include "features/assistant/tools/chat_repository.h"
#include "features/assistant/tools/chat_tools.h"
#include "reply_phrases.h"
#include "session.h"
#include "turn_rows.h"

using namespace std::chrono_literals;

constexpr auto wrapUpDeadline = 30s;
constexpr auto noTimeout = maxTimerInterval;
constexpr qsizetype mostSources = 12, mostEvidence = 4;
static const QString publicSearch = "search_public_web";

AssistantTurn::AssistantTurn(
    Session &session, AskModel ask, QList<ChatMessage> rows, ChatMessage reply, ChatMessage earlier)
    : session_(session),
      ask_(std::move(ask)),
      rows_(std::move(rows)),
      reply_(std::move(reply)),
      earlier_(std::move(earlier)),
      changes_(std::make_shared<ProposedChanges>(session)),
      background_(*session.platform.host, [this] {
          if (stopReason_ != StopReason::Learner) stopFor(StopReason::Suspended);
      }) {}

Task<> AssistantTurn::run(Task<TurnPlan> plan) {
    try {
        if (!co_await finishes(plan)) co_return cancel();
        plan_ = co_await plan;
    } catch (const TurnRefused &refusal) {
        co_return fail(refusal.what());
    } catch (const std::exception &) {
        const bool isOffline = unanswered(std::current_exception());
        co_return fail(engineFailureCode(
            isOffline ? InferFailure::serverUnreachable : InferFailure::engineFailed));
    }
    stopAfter(deadlines_.start(), turnDeadline).detach();
    while (reply_.status == ChatMessageStatus::streaming) co_await step();
    deadlines_.cancel();
}

template <class T>
Task<bool> AssistantTurn::finishes(Task<T> work) {
    return waitWithTimeout(*this, noTimeout, work, request_->get_token());
}

void AssistantTurn::stopFor(StopReason why) {
    stopReason_ = why;
    request_->request_stop();
}

Task<> AssistantTurn::stopAfter(Run, std::chrono::milliseconds time) {
    co_await pause(*this, time);
    if (stopReason_ == StopReason::None) stopFor(StopReason::Deadline);
}

/// Sends a request and handles its response.
Task<> AssistantTurn::step() {
    if (followUps_ > 0) emit reached(AssistantStage::Composing);
    const ChatReply answer = co_await ask(nextRequest());
    if (stopReason_ != StopReason::None) co_return co_await finishStopped(answer.text);
    if (answer.error) co_return fail(engineFailureCode(answer.error->failure));
    if (searchesWeb()) co_return readSearch(answer);
    if (searchPublicly(answer)) co_return;
    if (answer.calls.isEmpty()) co_return complete(answer);

    co_await answerCalls(answer.calls);
    continueAfter(answer);
    if (stopReason_ != StopReason::None) co_return co_await finishStopped({});
    emit toolResultsAdded();
    if (followUps_ > maxToolRounds) co_await wrapUp(turnIncomplete);
}

/// A public web search gets only its query, no personal data.
ChatTurnRequest AssistantTurn::nextRequest() const {
    if (publicQuery_)
        return {.systemPrompt = baseSystemPrompt(
                    plan_.language, {}, plan_.detailed, publicQuery_->createdAt, true),
            .messages = {*publicQuery_},
            .continuation = continuation_,
            .webSearch = true};
    return {.systemPrompt = plan_.systemPrompt,
        .scopeBlock = plan_.scopeBlock,
        .tools = plan_.tools,
        .messages = rows_,
        .continuation = continuation_,
        .webSearch = plan_.webSearch,
        .attachments = plan_.attachments};
}

Task<ChatReply> AssistantTurn::ask(ChatTurnRequest question) {
    if (stopReason_ == StopReason::None) request_ = std::make_unique<ScopedStopSource>();
    text_.clear();
    const auto onText = [this](const QString &piece) {
        if (text_.isEmpty()) emit reached(AssistantStage::None);
        say(text_ + piece);
    };
    const auto asking = ask_(std::move(question), onText, request_->get_token());
    if (!co_await finishes(asking)) co_return ChatReply{.text = text_};
    const ChatReply answer = co_await asking;
    if (answer.text != text_) say(answer.text);
    co_return answer;
}

void AssistantTurn::say(const QString &text) {
    text_ = text;
    reply_.content = {TextBlock{joinedReply(earlierText_, text_)}};
    emit grown();
}

ChatMessage AssistantTurn::replyAt(ChatMessageStatus status) const {
    using enum ChatMessageStatus;
    const qsizetype said = reply_.text().trimmed().size();
    const bool replaces = status == streaming
        ? said > 0
        : status == complete || status == truncated || said >= earlier_.text().trimmed().size();
    ChatMessage reply = reply_;
    reply.status = status;
    if (replaces) return reply;
    reply.content = earlier_.content;
    reply.webSources = earlier_.webSources;
    return reply;
}

/// Keeps the text of a response that continues with the next request.
void AssistantTurn::continueAfter(const ChatReply &answer) {
    if (!answer.text.trimmed().isEmpty()) earlierText_ += answer.text;
    continuation_ = answer.continuation;
    ++followUps_;
}

/// The model may start with a public web search. Text before that is discarded.
bool AssistantTurn::searchPublicly(const ChatReply &answer) {
    const bool offered =
        std::ranges::find(plan_.tools, publicSearch, &ChatToolDef::name) != plan_.tools.end();
    if (!offered || followUps_ > 0 || answer.calls.size() != 1 ||
        answer.calls[0].name != publicSearch)
        return false;
    const auto query = answer.calls[0].readable()
        ? publicWebSearchQuery(answer.calls[0].input.value("query", Json()))
        : std::nullopt;
    if (!query) return false;
    publicQuery_ = newMessage(ChatRole::user, *reply_.sessionId, {TextBlock{*query}});
    reply_.webSearch = true;
    say({});
    emit reached(AssistantStage::Composing);
    return true;
}

void AssistantTurn::readSearch(const ChatReply &answer) {
    const int before = int(reply_.text().size() - answer.text.size());
    for (const WebSource &source : answer.webSources)
        if (reply_.webSources.size() < mostSources &&
            std::ranges::find(reply_.webSources, source.url, &WebSource::url) ==
                reply_.webSources.end())
            reply_.webSources += source.shifted(before);
    if (answer.paused && followUps_ == 0) return continueAfter(answer);
    if (answer.paused || !answer.calls.isEmpty()) return fail(turnIncomplete);
    complete(answer);
}

Task<> AssistantTurn::answerCalls(QList<ToolCall> calls) {
    emit reached(AssistantStage::ReadingData);
    for (const ToolCall &call : calls) {
        const auto answer = answerTo(call);
        const bool answered = co_await finishes(answer);
        if (stopReason_ == StopReason::Learner) co_return;
        const ToolResultBlock late{.toolName = call.name,
            .toolCallId = call.id,
            .error = "Not run: the time for this reply is over.",
            .args = call.input};
        take(answered ? co_await answer : ToolOutcome{late});
    }
}

void AssistantTurn::take(const ToolOutcome &outcome) {
    rows_ += newMessage(ChatRole::tool, *reply_.sessionId, {outcome.told});
    changes_->take(outcome.proposed);
    addEvidence(outcome.evidence);
}

Task<ToolOutcome> AssistantTurn::answerTo(ToolCall call) {
    const auto refused = [&](const QString &why) {
        return ToolOutcome{
            {.toolName = call.name, .toolCallId = call.id, .error = why, .args = call.input}};
    };
    const auto tool = std::ranges::find(plan_.tools, call.name, &ChatToolDef::name);
    if (!call.readable())
        co_return refused(
            "The arguments of this call could not be read. Call the tool again with arguments that "
            "match its schema.");
    if (tool == plan_.tools.end())
        co_return refused("Tool \"" + call.name + "\" is not available in this scope.");
    if (call.name == publicSearch)
        co_return refused(
            "Public search needs one standalone public query in the first response. Continue with "
            "Quelta tools or answer from what you can verify.");
    co_return co_await (tool->write ? changes_->propose(call) : lookUp(call));
}

Task<ToolOutcome> AssistantTurn::lookUp(ToolCall call) {
    ToolResultBlock told{.toolName = call.name, .toolCallId = call.id, .args = call.input};
    QList<DictionaryEvidence> evidence;
    try {
        const ToolAnswer answer =
            co_await session_.service<ChatRepository>().lookUp(call, plan_.language);
        told.result = answer.result;
        evidence = answer.evidence;
    } catch (const ToolError &refusal) {
        told.error = refusal.what();
    } catch (const std::exception &) {
        told.error =
            "The lookup failed (network or server error). Tell the user it could not be retrieved; "
            "do not guess.";
    }
    emit called(call.name, !told.error);
    co_return ToolOutcome{.told = told, .evidence = evidence};
}

void AssistantTurn::addEvidence(const QList<DictionaryEvidence> &evidence) {
    for (const DictionaryEvidence &next : evidence) {
        const auto known = std::ranges::find(
            evidence_, next.dictionaryEntryId, &DictionaryEvidence::dictionaryEntryId);
        if (known != evidence_.end()) *known = known->merge(next);
        else if (evidence_.size() < mostEvidence) evidence_ += next;
    }
}

/// Sends a last request without tools, so that the model answers with what it has found.
Task<> AssistantTurn::wrapUp(QString code) {
    stopReason_ = StopReason::None;
    stopAfter(deadlines_.start(), wrapUpDeadline).detach();
    emit reached(AssistantStage::Composing);
    ChatTurnRequest last = nextRequest();
    last.toolsAllowed = false;
    last.note = wrapUpInstruction(changes_->size());
    const ChatReply answer = co_await ask(last);
    if (stopReason_ == StopReason::Learner) co_return cancel();
    if (stopReason_ != StopReason::None) co_return fail(engineFailureCode(InferFailure::timeout));
    if (answer.error) co_return fail(engineFailureCode(answer.error->failure));
    if (answer.text.trimmed().isEmpty()) co_return fail(code);
    complete(answer);
    changes_->incomplete = code;
}

Task<> AssistantTurn::finishStopped(QString lastWords) {
    const QString code = engineFailureCode(InferFailure::timeout);
    if (stopReason_ == StopReason::Learner) co_return cancel();
    if (stopReason_ == StopReason::Suspended || !lastWords.trimmed().isEmpty() || searchesWeb())
        co_return fail(code);
    co_await wrapUp(code);
}

void AssistantTurn::cancel() {
    reply_.status = ChatMessageStatus::cancelled;
    changes_ = std::make_shared<ProposedChanges>(session_);
}

void AssistantTurn::complete(const ChatReply &answer) {
    if (answer.text.trimmed().isEmpty() && changes_->isEmpty())
        return fail(engineFailureCode(InferFailure::engineFailed));
    if (reply_.text().trimmed().isEmpty()) say(ReplyPhrases{plan_.language}.reviewChanges());
    reply_.dictionaryEvidence = evidence_;
    const bool cutOff = answer.finishReason == ChatFinishReason::length && changes_->isEmpty();
    reply_.status = cutOff ? ChatMessageStatus::truncated : ChatMessageStatus::complete;
}

/// Keeps the partial reply and the changes proposed so far.
void AssistantTurn::fail(const QString &code) {
    if (reply_.text().trimmed().isEmpty() && !changes_->isEmpty())
        say(ReplyPhrases{plan_.language}.reviewChanges());
    reply_.status = ChatMessageStatus::failed;
    reply_.errorCode = code;
    changes_->incomplete = code;
}
