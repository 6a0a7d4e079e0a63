/*
 * Collects what a model needs to answer the latest question, and names new conversations.
 * `planTurn` first passes the gate, then settles the scope, because the registration, the tools
 * and the prompt all depend on it. Registration is awaited last, so a plan is only returned once
 * that has finished. With web search, the plan has neither tools nor a scope block, and a quiz
 * card goes into the system prompt instead.
 */
#include "turn_plan.h"
#include "assistant_error.h"
#include "core/waiting.h"
#include "data/repositories/retry_unanswered.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/choices/ai_preferences.h"
#include "features/ai/setup/ai_setup.h"
#include "features/ai/usage/ai_usage_stats.h"
#include "features/assistant/attachments/attachment_resolver.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "features/assistant/prompts/chat_context.h"
#include "features/assistant/prompts/scope_blocks.h"
#include "features/assistant/prompts/system_prompt.h"
#include "features/assistant/tools/chat_tools.h"
#include "l10n/texts.h"
#include "session.h"
#include "ui.h"

using namespace std::chrono_literals;

/// Waits while the API key is being read. Throws if the setup is incomplete.
static Task<> passGate(Session &session) {
    auto &setup = session.service<AiSetup>();
    co_await waitWithTimeout(session, 10s, until(setup, &AiSetup::changed, [&setup] {
        return setup.gate() != AssistantGate::KeyChecking;
    }));
    // A key that is still being checked is refused as well, since only `Chat` lets a turn pass.
    if (setup.gate() != AssistantGate::Chat) throw TurnRefused(gateBlockedCode(setup.gate()));
}

/// Registers the scope on the server. A general conversation can do without.
static Task<> registerScope(Session &session, ChatScope scope, QString sessionKey) {
    // The lambda refers to the parameters, which are taken by value so that they live in the
    // coroutine across its waits.
    const auto bind = [&] { return bindContext(session, sessionKey, scope); };
    if (kindOf(scope) != ChatScopeKind::general) co_return co_await retryUnanswered(session, bind);
    try {
        co_await bind();
    } catch (const std::exception &) {}
}

static bool hasOnlyText(const ChatMessage &question) {
    return std::ranges::all_of(question.content,
        [](const ChatContentBlock &block) { return std::holds_alternative<TextBlock>(block); });
}

Task<TurnPlan> planTurn(
    Session &session, ChatScope scope, QString sessionKey, QList<ChatMessage> rows) {
    co_await passGate(session);
    // This precedes all other uses of the scope, so that they see the resolved one.
    if (const auto *quiz = std::get_if<QuizScope>(&scope); quiz && quiz->studyDate)
        scope = co_await resolveScope(session, scope);  // it may have been rated since
    // Refused turns aren't counted, since the gate has thrown before.
    session.service<AiUsageStats>().recordMessageSent(
        session.service<AiChatSettings>().selectedModel());
    auto &store = session.service<ChatSessionStore>();
    // Searches from the end for the latest question. `rows` must contain one, since the result is
    // dereferenced at once.
    const ChatMessage question =
        *std::ranges::find(rows.rbegin(), rows.rend(), ChatRole::user, &ChatMessage::role);
    TurnPlan plan{.language = store.resolveLanguage(sessionKey, replyLanguage(session)),
        .webSearch = question.webSearch};
    plan.detailed = session.service<AiPreferences>().style.value() == AiResponseStyle::detailed;

    // If registering a scope other than a general one fails, the error arrives at `co_await told`
    // below and no plan is returned.
    const auto told = registerScope(session, scope, sessionKey);
    QString card;
    if (!plan.webSearch) {
        plan.tools = nativeToolsFor(kindOf(scope));
        // A question with an image or a file doesn't get this tool.
        if (hasOnlyText(question)) plan.tools += publicSearchTool();
        plan.scopeBlock = co_await scopeBlock(session, scope);
    } else if (const auto *quiz = std::get_if<QuizScope>(&scope))
        card = quizWebSearchCardBlock(*quiz);
    plan.systemPrompt = baseSystemPrompt(plan.language, plan.tools, plan.detailed,
                            question.createdAt, plan.webSearch) +
        (card.isEmpty() ? "" : "\n\n" + card);
    plan.attachments = co_await resolveAttachments(store, sessionKey, rows);
    co_await told;
    co_return plan;
}

/// Numbers conversations with the same name.
Task<> introduceConversation(Session &session, ChatScope scope, QString sessionKey) {
    auto &store = session.service<ChatSessionStore>();
    if (store.isNamed(sessionKey)) co_return;
    QString title = co_await titleForScope(session, scope);
    const QString kind = wireName(kindOf(scope));
    const auto entity = sessionEntityIdFor(scope);
    QSet<QString> taken;
    bool known = false;
    // Nothing waits between reading the index and `ensureSession`, so no other coroutine on this
    // thread can take the title in between.
    for (const ChatSessionMeta &meta : store.sessionIndex()) {
        if (meta.key == sessionKey) continue;
        taken += meta.title;
        known |= meta.scopeKind == kind && meta.entityId == entity;
    }
    // The same entity gets a number even if its earlier conversation has another title now. If
    // "Apple" and "Apple (1)" are taken, the result is "Apple (2)"; general conversations may
    // share a title.
    if (kindOf(scope) != ChatScopeKind::general && (known || taken.contains(title))) {
        int number = 1;
        while (taken.contains(QString("%1 (%2)").arg(title).arg(number))) ++number;
        title += " (" + QString::number(number) + ')';
    }
    store.ensureSession(sessionKey, kindOf(scope), title, entity);
}

QString replyLanguage(Session &session) {
    if (const auto chosen = session.service<AiPreferences>().language.value())
        return wireName(*chosen);
    return session.ui.texts.isKorean() ? "ko" : "en";
}
