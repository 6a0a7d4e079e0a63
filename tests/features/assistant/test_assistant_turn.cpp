#include "core/waiting.h"
#include "data/repositories/wordbook_repository.h"
#include "features/assistant/assistant_error.h"
#include "features/assistant/assistant_turn.h"
#include "features/assistant/tools/chat_repository.h"
#include "features/assistant/tools/chat_tools.h"
#include "features/assistant/turn_rows.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

/// Sends prepared replies and records the requests.
struct Model {
    QList<ChatReply> answers;
    QList<ChatTurnRequest> asked = {};
    bool hangs = false;  // sends only the start of its last reply
    // destroying it cancels all replies
    std::unique_ptr<QObject> life = std::make_unique<QObject>();

    static Task<ChatReply> answer(
        QObject &owner, Model *model, TextCallback onText, std::stop_token stop) {
        ChatReply next =
            model->answers.isEmpty() ? ChatReply{.text = "more"} : model->answers.takeFirst();
        co_await pause(owner, std::chrono::milliseconds(0));
        if (!next.text.isEmpty()) onText(next.text);
        while (model->hangs && model->answers.isEmpty() && !stop.stop_requested())
            co_await pause(owner, std::chrono::milliseconds(1));
        co_return next;
    }
    AskModel ask() {
        return [this](ChatTurnRequest question, TextCallback onText, std::stop_token stop) {
            asked += question;
            return answer(*life, this, onText, stop);
        };
    }
};

static ToolCall call(const QString &name, const Json &input) { return {"c", name, input}; }
static const ToolCall search = call("search_public_web", {{"query", " Kyoto weather "}});

/// Generating a reply with a scripted model.
class TestAssistantTurn : public QObject {
    Q_OBJECT
    DevServer server;
    std::unique_ptr<Learner> learner;
    QObject owner;

    std::unique_ptr<AssistantTurn> ask(Model &model) {
        ChatMessage reply = newMessage(ChatRole::assistant, "general", {TextBlock{}});
        reply.status = ChatMessageStatus::streaming;
        return std::make_unique<AssistantTurn>(*learner->app->session, model.ask(),
            QList{newMessage(ChatRole::user, "general", {TextBlock{"?"}})}, reply);
    }
    static Task<TurnPlan> planWith(QObject &, QList<ChatToolDef> tools) {
        co_return TurnPlan{.language = "en",
            .systemPrompt = "system",
            .scopeBlock = "scope",
            .tools = tools,
            .attachments = {{"a", AttachedText{"n", "t"}}}};
    }
    static Task<TurnPlan> plan(QObject &owner) { return planWith(owner, {publicSearchTool()}); }
    ChatMessage reply(Model &model) {
        const auto turn = ask(model);
        resultOf(turn->run(plan(owner)));
        rows = turn->rows();
        return turn->reply();
    }
    QString toldTheModel() const {
        for (const ChatMessage &row : rows)
            if (row.role == ChatRole::tool)
                return std::get<ToolResultBlock>(row.content[0]).error.value_or("");
        return {};
    }
    QList<ChatMessage> rows;
    QString timeAsked;  // ID of the background execution time

private slots:
    void initTestCase() {
        server.addAccount("a@b.c", "kotoba42", 0);
        learner = std::make_unique<Learner>(server);
        QVERIFY(learner->comeIn("a@b.c", "kotoba42"));
    }

    void finishesOnce_data() {
        QTest::addColumn<ChatReply>("answer");
        QTest::addColumn<ChatMessageStatus>("status");
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("text");
        const auto row = [](const char *name, const ChatReply &answer, ChatMessageStatus status,
                             const QString &code) {
            QTest::newRow(name) << answer << status << code << answer.text.trimmed();
        };
        row("an answer", {.text = "ねこ"}, ChatMessageStatus::complete, "");
        row("cut off", {.text = "ね", .finishReason = ChatFinishReason::length},
            ChatMessageStatus::truncated, "");
        row("nothing said", {.text = " "}, ChatMessageStatus::failed, "engine.engineFailed");
        row("connection lost",
            {.text = "ね", .error = InferError{"openai.network", InferFailure::network}},
            ChatMessageStatus::failed, "engine.network");
        row("refused", {.error = InferError{"claude.refusal", InferFailure::contentFiltered}},
            ChatMessageStatus::failed, "engine.contentFiltered");
    }
    void finishesOnce() {
        QFETCH(ChatReply, answer);
        Model model{{answer}};
        const ChatMessage reply = this->reply(model);
        QTEST(reply.status, "status");
        QTEST(reply.errorCode.value_or(""), "code");
        QTEST(reply.text(), "text");
        QCOMPARE(model.asked.size(), 1);
    }

    void webSearchSendsOnlyQuery() {
        ChatReply found{.text = "Rain.",
            .webSources = WebSource::parse({{{"url", "https://a.example.org/"}, {"end", 5}}})};
        found.paused = true;
        ChatReply rest{.text = "Wind.",
            .webSources = WebSource::parse({{{"url", "https://b.example.org/"}, {"end", 5}},
                {{"url", "https://a.example.org/"}, {"end", 1}}})};
        Model model{{{.text = "Let me look", .calls = {search}}, found, rest}};
        const ChatMessage reply = this->reply(model);
        QCOMPARE(reply.text(), "Rain.\n\nWind.");
        QVERIFY(reply.webSearch);
        QCOMPARE(reply.webSources.size(), 2);
        QCOMPARE(reply.webSources[1].end, 12);
        for (const ChatTurnRequest &request : model.asked.sliced(1)) {
            QCOMPARE(request.messages.size(), 1);
            QCOMPARE(request.messages[0].text(), "Kyoto weather");
            QVERIFY(request.searchesWeb() && request.tools.isEmpty() &&
                request.scopeBlock.isEmpty() && request.attachments.isEmpty());
        }
    }

    void returnsToolErrorsToModel_data() {
        QTest::addColumn<QList<ToolCall>>("calls");
        QTest::addColumn<QString>("told");
        QTest::newRow("not alone")
            << QList{search, call("x", Json::object())} << "Public search needs one standalone";
        QTest::newRow("a private query") << QList{call("search_public_web", {{"query", "a@b.c"}})}
                                         << "Public search needs one standalone";
        QTest::newRow("unreadable") << QList{call("search_public_web", {})}
                                    << "The arguments of this call could not be read.";
        QTest::newRow("not offered") << QList{call("list_words", Json::object())}
                                     << "Tool \"list_words\" is not available in this scope.";
    }
    void returnsToolErrorsToModel() {
        QFETCH(QList<ToolCall>, calls);
        QFETCH(QString, told);
        Model model{{{.text = "First.", .calls = calls}, {.text = "Second."}}};
        QCOMPARE(reply(model).text(), "First.\n\nSecond.");
        QVERIFY2(toldTheModel().startsWith(told), qPrintable(toldTheModel()));
        QCOMPARE(model.asked.size(), 2);
        QCOMPARE(model.asked[1].messages.size(), 1 + calls.size());
        QCOMPARE(rows.last().role, ChatRole::assistant);
    }

    void wrapsUpAfterThirtyToolRounds() {
        Model model{QList<ChatReply>(maxToolRounds + 1, {.calls = {call("x", Json::object())}})
            << ChatReply{.text = "So far."}};
        const ChatMessage reply = this->reply(model);
        QCOMPARE(model.asked.size(), maxToolRounds + 2);
        QVERIFY(!model.asked.last().toolsAllowed && model.asked.last().note);
        QVERIFY(model.asked[maxToolRounds].toolsAllowed && !model.asked[maxToolRounds].note);
        QCOMPARE(reply.text(), "So far.");
        QCOMPARE(reply.status, ChatMessageStatus::complete);
    }

    void stopsAtOnceAndKeepsText() {
        Model model{.answers = {{.text = "Once upon"}}, .hangs = true};
        const auto turn = ask(model);
        const auto running = turn->run(plan(owner));
        QTRY_COMPARE(turn->reply().text(), "Once upon");
        turn->stop();
        resultOf(running);
        QCOMPARE(turn->reply().status, ChatMessageStatus::cancelled);
        QCOMPARE(turn->reply().text(), "Once upon");
    }
    /// The system suspends the application while the second of two changes is being validated.
    void proposesNothingAfterSuspension() {
        Session &session = *learner->app->session;
        session.platform.host->registerMethod(
            "quelta/assistant_background", "begin", [this](const QVariantMap &arguments) {
                timeAsked = arguments["id"].toString();
                return QVariant(true);
            });
        auto &wordbooks = session.service<WordbookRepository>();
        const QString id = resultOf(wordbooks.create({.name = "Old"})).id,
                      ref = session.service<ChatRepository>().refs.ref(id);
        const std::string path = "/v1/wordbooks/" + id.toStdString();
        server.injectFault(
            {.method = "GET", .path = path, .delay = std::chrono::milliseconds(300)});

        Model model{{{.calls = {call("create_wordbook", {{"name", "First"}}),
                          call("edit_wordbook",
                              {{"wordbookId", ref.toStdString()}, {"name", "Second"}})}}}};
        const auto turn = ask(model);
        const auto running = turn->run(planWith(owner, nativeToolsFor(ChatScopeKind::general)));
        QTRY_COMPARE(server.requests("GET", path).size(), 1u);
        session.platform.host->publish("quelta/assistant_background", {{"expired", timeAsked}});
        resultOf(running);
        QCOMPARE(turn->changes()->size(), 1);
        resultOf(wordbooks.get(id));  // its response arrives after the validation
        QCOMPARE(turn->changes()->size(), 1);
        server.clearFaults();
    }
    void stopsBeforeFirstRequest() {
        Model model;
        const auto turn = ask(model);
        Promise<TurnPlan> never;
        const auto running = turn->run(never.wait());
        turn->stop();
        resultOf(running);
        QCOMPARE(turn->reply().status, ChatMessageStatus::cancelled);
        QVERIFY(model.asked.isEmpty());
    }
};
QTEST_MAIN(TestAssistantTurn)
#include "test_assistant_turn.moc"
