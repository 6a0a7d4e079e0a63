#include "features/ai/chat/ai_request.h"
#include "features/ai/chat/chat_engine.h"
#include "features/ai/chat/sse_decoder.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/assistant/tools/chat_tools.h"
#include "learner.h"
#include "result_of.h"
#include <QTcpServer>
#include <QTcpSocket>

/// Uses the emulation of both providers, which validates requests like the originals.
class TestChatEngine : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void answersAcrossCalls_data() { addModels(); }
    void answersAcrossCalls();
    void searchesTheWeb_data() { addModels(); }
    void searchesTheWeb();
    void saysWhyThereIsNoReply_data();
    void saysWhyThereIsNoReply();
    void triesAgainWhenTheProviderIsBusy_data() { addModels(); }
    void triesAgainWhenTheProviderIsBusy();
    void stopsAtOnce_data() { addModels(); }
    void stopsAtOnce();
    void asksAgainForAReplyThatCameEmpty_data();
    void asksAgainForAReplyThatCameEmpty();
    void leavesOldQuestionsOutOfAFullRequest_data() { addModels(); }
    void leavesOldQuestionsOutOfAFullRequest();
    void readsALongEventBesideTheScreen();

private:
    static void addModels();
    Session &session() { return *learner_->app->session; }
    ChatReply ask(const ChatTurnRequest &question);
    int requests() {
        return int(server_.requests("POST", "/openai/v1/responses").size() +
                   server_.requests("POST", "/claude/v1/messages").size()) -
            before_;
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
    QString heard_;
    int before_ = 0;
};

void TestChatEngine::addModels() {
    QTest::addColumn<AiModel>("model");
    QTest::newRow("OpenAI") << AiModel::openaiTerra;
    QTest::newRow("Claude") << AiModel::claudeSonnet;
}

void TestChatEngine::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42", 0);
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestChatEngine::init() {
    session().service<ByokKeyStorage>().write(AiProvider::openai, "sk-abcdefgh1234").detach();
    session().service<ByokKeyStorage>().write(AiProvider::claude, "sk-ant-abcdefgh1234").detach();
    server_.clearFaults();
    before_ = 0;
    before_ = requests();
    heard_.clear();
}

static ChatMessage row(QString id, ChatRole role, QString text) {
    return {.id = id, .role = role, .content = {TextBlock{text}}};
}

ChatReply TestChatEngine::ask(const ChatTurnRequest &question) {
    QFETCH(AiModel, model);
    ChatEngine engine(session(), model);
    return resultOf(engine.ask(question, [this](const QString &piece) { heard_ += piece; }, {}));
}

/// Each request contains the reasoning of the previous responses, and the last one an additional
/// instruction.
void TestChatEngine::answersAcrossCalls() {
    ChatTurnRequest question{.systemPrompt = "Reply in English.",
        .scopeBlock = "CURRENT WORD: 猫",
        .tools = nativeToolsFor(ChatScopeKind::general) << publicSearchTool()};
    question.messages = {row("q0", ChatRole::user, "Hello"),
        row("a0", ChatRole::assistant, "漢字（かんじ）です"),
        row("q1", ChatRole::user, R"(/call search_words {"query": "猫", "limit": null}
/call list_wordbooks {"query": null}
/then
/say Let me see.
/call lookup_word {"terms": ["猫舌"], "includeKanjiReadings": null}
/then
/say It is there.)")};
    ChatReply reply = ask(question);
    QCOMPARE(reply.error, std::nullopt);
    QCOMPARE(reply.finishReason, ChatFinishReason::toolCall);
    QCOMPARE(reply.calls.size(), 2);
    QVERIFY((reply.calls[0].input == Json{{"query", "猫"}}));

    int number = 0;
    const auto answerCalls = [&] {
        for (const ToolCall &call : reply.calls)
            question.messages += {.id = "t" + QString::number(++number),
                .role = ChatRole::tool,
                .content = {ToolResultBlock{.toolName = call.name,
                    .toolCallId = call.id,
                    .result = {{"found", number}},
                    .args = call.input}}};
        question.continuation = reply.continuation;
    };
    answerCalls();
    reply = ask(question);
    QCOMPARE(reply.error, std::nullopt);
    QCOMPARE(reply.text, "Let me see.\n");
    QCOMPARE(reply.calls.size(), 1);

    answerCalls();
    question.toolsAllowed = false;
    question.note = "Answer now, without tools.";
    reply = ask(question);
    QCOMPARE(reply.error, std::nullopt);
    QCOMPARE(reply.text, "It is there.\n");
    QCOMPARE(reply.finishReason, ChatFinishReason::stop);
    QCOMPARE(heard_, "Let me see.\nIt is there.\n");
    QCOMPARE(requests(), 3);

    // Later questions convert the messages again.
    question = {.systemPrompt = "Reply in English.",
        .tools = question.tools,
        .messages = question.messages};
    question.messages += {
        row("a1", ChatRole::assistant, "It is there."), row("q2", ChatRole::user, "/say And now?")};
    QCOMPARE(ask(question).text, "And now?\n");
}

void TestChatEngine::searchesTheWeb() {
    const ChatReply reply = ask({.systemPrompt = "Reply in English.",
        .messages = {row("q", ChatRole::user, "When is the test?")},
        .webSearch = true});
    QCOMPARE(reply.error, std::nullopt);
    QCOMPARE(reply.webSources.size(), 2);
    QCOMPARE(reply.webSources[1].title, "How to <b>register</b>");
    QCOMPARE(reply.text, heard_);
    QVERIFY(reply.text[*reply.webSources[0].end] == u'\n');
}

void TestChatEngine::saysWhyThereIsNoReply_data() {
    QTest::addColumn<AiModel>("model");
    QTest::addColumn<QString>("key");
    QTest::addColumn<QString>("order");
    QTest::addColumn<InferFailure>("failure");
    QTest::addColumn<bool>("begun");
    for (const AiModel model : {AiModel::openaiLuna, AiModel::claudeHaiku}) {
        const QString prefix = model == AiModel::openaiLuna ? "sk-" : "sk-ant-";
        const auto add = [&](const char *name, QString order, InferFailure failure,
                             bool begun = false, QString key = "abcdefgh1234") {
            QTest::addRow("%s: %s", qPrintable(labelOf(providerOf(model))), name)
                << model << prefix + key << order << failure << begun;
        };
        add("no credit", "/credit", InferFailure::quotaExhausted);
        add("connection lost", "/cut", InferFailure::network, true);
        add("overloaded in the middle", "/broken", InferFailure::overloaded, true);
        add("declined", "/declined", InferFailure::contentFiltered, model == AiModel::openaiLuna);
        add("wrong key", "", InferFailure::authRejected, false, "wrongwrong1234");
        add("narrow key", "", InferFailure::permissionDenied, false, "narrownarrow1234");
    }
}

void TestChatEngine::saysWhyThereIsNoReply() {
    QFETCH(AiModel, model);
    QFETCH(QString, key);
    QFETCH(QString, order);
    QFETCH(bool, begun);
    session().service<ByokKeyStorage>().write(providerOf(model), key).detach();
    const ChatReply reply = ask({.messages = {row("q", ChatRole::user, order)}});
    QVERIFY(reply.error);
    QTEST(reply.error->failure, "failure");
    QCOMPARE(!reply.text.isEmpty(), begun);
    QCOMPARE(reply.text, heard_);
    QCOMPARE(requests(), 1);
}

void TestChatEngine::triesAgainWhenTheProviderIsBusy() {
    server_.injectFault({.method = "POST", .status = 503, .times = 1});
    QCOMPARE(ask({.messages = {row("q", ChatRole::user, "/say Here.")}}).text, "Here.\n");
    QCOMPARE(requests(), 2);
}

void TestChatEngine::stopsAtOnce() {
    QFETCH(AiModel, model);
    ChatEngine engine(session(), model);
    std::stop_source stop;
    const auto reply = engine.ask(
        {.messages = {row("q", ChatRole::user, "/slow\n/say One two three four five six seven.")}},
        [this](const QString &piece) { heard_ += piece; }, stop.get_token());
    QTRY_VERIFY(!heard_.isEmpty());
    QElapsedTimer time;
    time.start();
    QString heard = heard_;
    QTRY_VERIFY(heard_ != heard);
    const qint64 oneWord = time.restart();
    heard = heard_;
    stop.request_stop();
    const ChatReply stopped = resultOf(reply);
    QVERIFY(time.elapsed() < oneWord);
    QCOMPARE(stopped.error, std::nullopt);
    QCOMPARE(stopped.text, heard);
    QTest::qWait(400);
    QCOMPARE(heard_, heard);
}

void TestChatEngine::asksAgainForAReplyThatCameEmpty_data() {
    QTest::addColumn<QString>("order");
    QTest::addColumn<int>("asked");
    QTest::newRow("went wrong") << "/say \u3000" << 2;
    QTest::newRow("reached its limit") << "/long\n/say \u3000" << 1;
}

void TestChatEngine::asksAgainForAReplyThatCameEmpty() {
    QFETCH(QString, order);
    ChatEngine engine(session(), AiModel::claudeHaiku);
    QVERIFY(resultOf(
        engine.ask({.messages = {row("q", ChatRole::user, order)}}, [](const QString &) {}, {}))
            .text.trimmed()
            .isEmpty());
    QTEST(requests(), "asked");
}

void TestChatEngine::leavesOldQuestionsOutOfAFullRequest() {
    QFETCH(AiModel, model);
    ChatTurnRequest question;
    for (int i = 0; i < 4; ++i)
        question.messages += row("q" + QString::number(i), ChatRole::user, QString(400000, u'猫'));
    question.messages += row("q", ChatRole::user, "/say Here.");
    QCOMPARE(ask(question).text, "Here.\n");
    question.messages = {row("q", ChatRole::user, QString(1100000, u'猫'))};
    QCOMPARE(ask(question).error->failure, InferFailure::contextOverflow);
    QCOMPARE(requests(), 1);
    Q_UNUSED(model);
}

/// A single event may contain a whole reply.
void TestChatEngine::readsALongEventBesideTheScreen() {
    const QByteArray event = "data: {\"type\":\"response.in_progress\",\"response\":[" +
        QByteArray("0,").repeated(2'000'000) + "0]}\n\n";
    QElapsedTimer time;
    time.start();
    SseDecoder().take(event);
    const qint64 alone = time.restart();

    QTcpServer provider;
    provider.listen(QHostAddress::LocalHost);
    connect(&provider, &QTcpServer::newConnection, &provider, [&] {
        QTcpSocket *socket = provider.nextPendingConnection();
        connect(socket, &QTcpSocket::readyRead, socket, [=] {
            if (!socket->readAll().endsWith('}')) return;
            socket->write("HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\n\r\n" + event +
                "data: {\"type\":\"response.output_text.delta\",\"delta\":\"Here.\"}\n\n"
                "data: {\"type\":\"response.completed\",\"response\":{\"output\":[]}}\n\n");
            socket->disconnectFromHost();
        });
    });
    Platform platform = session().platform;
    platform.server = "http://127.0.0.1:" + QByteArray::number(provider.serverPort());
    Session elsewhere(
        session().userId, platform, platform.web, session().api, session().settings, session().ui);
    ChatEngine engine(elsewhere, AiModel::openaiTerra);
    qint64 longest = 0;
    QTimer screen;
    connect(&screen, &QTimer::timeout, this, [&] { longest = std::max(longest, time.restart()); });
    screen.start(1);
    const ChatReply reply = resultOf(engine.ask({.messages = {row("q", ChatRole::user, "Where?")}},
        [this](const QString &piece) { heard_ += piece; }, {}));
    QCOMPARE(reply.text, "Here.");
    QCOMPARE(heard_, "Here.");
    QVERIFY2(longest < alone / 2,
        qPrintable(QString("%1 ms of %2 on the screen's thread").arg(longest).arg(alone)));
}

QTEST_MAIN(TestChatEngine)
#include "test_chat_engine.moc"
