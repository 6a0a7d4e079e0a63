#include "features/assistant/assistant_view_model.h"
#include "scenes.h"
#include "tests/features/assistant/ready_to_ask.h"
#include "tests/features/assistant/replies/long_reply.h"

static ChatMessage said(ChatRole role, const QString &text) {
    ChatMessage message{.id = QUuid::createUuid().toString(QUuid::WithoutBraces),
        .role = role,
        .content = {TextBlock{text}},
        .createdAt = DateTime::now()};
    if (role == ChatRole::assistant) message.engine = AiProvider::claude;
    return message;
}

/// Opens a conversation with these messages.
static void show(
    Learner &learner, const QString &key, const QString &title, QList<ChatMessage> messages) {
    Session &session = readyToAsk(learner);
    auto &store = session.service<ChatSessionStore>();
    store.ensureSession(key, ChatScopeKind::general, title);
    for (ChatMessage &message : messages) message.sessionId = key;
    resultOf(store.save(key, messages));
    session.service<AssistantViewModel>().open(key);
    open(learner, "/assistant");
    QTest::qWait(800);  // until formulas and furigana are loaded
}

/// Asks in a new conversation and waits for the reply.
static std::function<void(Learner &)> asking(
    const QString &question, const QStringList &presses = {}) {
    return [=](Learner &learner) {
        auto &conversation = readyToAsk(learner).service<AssistantViewModel>();
        conversation.openNew();
        open(learner, "/assistant");
        conversation.send(question);
        (void)waitUntil([&] { return !conversation.state().streaming; });
        QTest::qWait(800);
        for (const QString &key : presses) learner.press(key);
    };
}

/// Proposes changes, tries to apply them offline, and continues the conversation on another device.
static void leaveChangesAbove(Learner &learner, DevServer &server) {
    asking("/call create_wordbook {\"name\": \"Trains\"}\n/then\n/say Confirm below.")(learner);
    server.injectFault({.drop = dev::Fault::BeforeWork});
    learner.press("ai-actions-confirm");
    (void)learner.sees("ai-actions-postponed");
    server.clearFaults();
    Session &session = *learner.app->session;
    auto &store = session.service<ChatSessionStore>();
    const QString key = session.service<AssistantViewModel>().state().sessionId;
    Json there = *store.conversation(*store.record(key));
    for (ChatMessage message :
        {said(ChatRole::user, "And 杜鵑?"), said(ChatRole::assistant, "A lesser cuckoo.")}) {
        message.sessionId = key;
        there["messages"].push_back(chatMessageToPlainJson(message, store.labels()));
    }
    resultOf(store.merge({jsonBytes(there)}));
}

Scenes assistantScenes(DevServer &server) {
    using enum ChatRole;
    return {
        {"assistant-empty",
            [](Learner &learner) {
                readyToAsk(learner).service<AssistantViewModel>().openNew();
                open(learner, "/assistant");
            }},
        {"assistant-long-reply",
            [](Learner &learner) {
                show(learner, "general#1", "てしまう and ちゃう",
                    {said(user, "When is it てしまう, and when ちゃう?"),
                        said(assistant, longReply)});
            }},
        {"assistant-short",
            [](Learner &learner) {
                show(learner, "general#2", "Polite requests",
                    {said(user, "Is ねこ among my words?"),
                        said(assistant, "Yes, 猫 is. 学生（がくせい）です。")});
            }},
        {"assistant-failed",
            [](Learner &learner) {
                ChatMessage reply = said(assistant,
                    "Most people say this, and it is polite enough for anybody on the "
                    "street:\n\n**すみません、写真を撮っていただけませんか。**\n\nIf you would "
                    "like the temple behind you");
                reply.status = ChatMessageStatus::failed;
                reply.errorCode = "engine.network";
                show(learner, "general#3", "Polite requests",
                    {said(user, "How do I ask a stranger to take a photo of us?"), reply});
            }},
        {"assistant-web",
            [](Learner &learner) {
                ChatMessage reply = said(assistant,
                    "木漏れ日 is the sunlight that comes through the leaves of a tree.\n\nEnglish "
                    "has no single word for it. Translators write *dappled light* or describe "
                    "it.\n\n- 木漏れ日の中を歩く to walk through the dappled light");
                reply.webSearch = true;
                reply.webSources =
                    WebSource::parse({{{"url", "https://kokugo.example.com/a"},
                                          {"title", "木漏れ日とは何か · 国語の森"}, {"end", 20}},
                        {{"url", "https://words.example.com/b"},
                            {"title",
                                "Ten Japanese words that English would like to have, each with the "
                                "story of how it came to be"},
                            {"end", 100}}});
                DictionaryEvidence entry;
                entry.dictionaryEntryId = "1";
                entry.term = "木漏れ日";
                entry.reading = "こもれび";
                reply.dictionaryEvidence = {entry};
                show(learner, "general#4", "木漏れ日",
                    {said(user, "What exactly is 木漏れ日? Is there an English word for it?"),
                        reply});
            }},
        {"assistant-changes", asking("Make me a wordbook of what I keep getting wrong")},
        {"assistant-changes-done",
            asking("Make me a wordbook of what I keep getting wrong", {"ai-actions-confirm"})},
        {"assistant-changes-above",
            [&server](Learner &learner) { leaveChangesAbove(learner, server); }},
        {"assistant-word", asking("What does 猫舌 mean?")},
        {"assistant-entry", asking("What does 猫舌 mean?", {"assistant-dictionary-source-open-0"})},
        {"assistant-from-the-web", asking("When is next year's JLPT? Search the web")},
        {"assistant-cut-off",
            asking("/cut\n/say This is the first sentence of the reply. The second one goes on for "
                   "a while.")},
        {"assistant-declined", asking("/declined")},
        {"assistant-waiting",
            [](Learner &learner) {
                auto &conversation = readyToAsk(learner).service<AssistantViewModel>();
                conversation.openNew();
                open(learner, "/assistant");
                conversation.send("/silent\n/say Later.");
                conversation.send("Leave out the ones I already know from Kyoto.");
                QTest::qWait(4000);
            }},
        {"assistant-conversations",
            [](Learner &learner) {
                open(learner, "/assistant");
                learner.press("assistant-session-list-button");
                learner.press("assistant-session-category-general");
            }},
    };
}
