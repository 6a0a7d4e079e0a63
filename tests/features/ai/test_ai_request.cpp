#include "ai_request.h"
#include "learner.h"
#include "result_of.h"

/// Answers with what was prepared, the last of it again and again.
struct PreparedAnswers : HttpClient {
    explicit PreparedAnswers(QList<HttpFailure> failures) : failures(std::move(failures)) {}
    Task<HttpResponse> send(HttpRequest request) override {
        const HttpFailure next = failures[std::min<qsizetype>(asked.size(), failures.size() - 1)];
        asked += request;
        if (next.status() / 100 == 2) co_return *next.answer;
        throw next;
    }
    const QList<HttpFailure> failures;
    QList<HttpRequest> asked;
};

class TestAiRequest : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void knowsWhenToAskAgain_data();
    void knowsWhenToAskAgain();
    void doesNotWaitForWhoHasLeft();

private:
    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

static HttpFailure refusal(int status, QByteArray retryAfter = {}) {
    return HttpFailure(HttpResponse{status,
        retryAfter.isNull() ? HttpRequest::Headers()
                            : HttpRequest::Headers{{"Retry-After", retryAfter}},
        "{\"id\": 7}"});
}
static const HttpFailure unreached(HttpFailure::ConnectionError, ""),
    silent(HttpFailure::ReceiveTimeout, "");

void TestAiRequest::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42", 0);
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestAiRequest::knowsWhenToAskAgain_data() {
    QTest::addColumn<QList<HttpFailure>>("answers");
    QTest::addColumn<int>("requests");
    QTest::addColumn<int>("atLeast");  // milliseconds
    QTest::addColumn<int>("error");    // an AiError, or -1
    const auto add = [](const char *name, QList<HttpFailure> answers, int requests, int atLeast,
                         std::optional<AiError> error) {
        QTest::newRow(name) << answers << requests << atLeast << (error ? int(*error) : -1);
    };
    add("answered", {refusal(200)}, 1, 0, {});
    add("busy for a moment", {refusal(503, "0.1"), refusal(429, "0.1"), refusal(200)}, 3, 180, {});
    add("busy for long", {refusal(503, "0.1")}, 3, 180, AiError::unavailable);
    add("asked to wait too long", {refusal(429, "10.001")}, 1, 0, AiError::rateLimited);
    add("asked for nothing that can be read", {refusal(429, "Thu, 24 Dec"), refusal(200)}, 2, 800,
        {});
    add("out of reach", {unreached}, 2, 800, AiError::network);
    add("silent", {silent}, 1, 0, AiError::timeout);
    add("sent elsewhere", {refusal(302)}, 1, 0, AiError::unexpected);
    add("refused", {refusal(401)}, 1, 0, AiError::auth);
}

void TestAiRequest::knowsWhenToAskAgain() {
    QFETCH(QList<HttpFailure>, answers);
    const Session &real = *learner_->app->session;
    Platform platform = real.platform;
    const auto web = std::make_shared<PreparedAnswers>(answers);
    platform.web = web;
    Session session(real.userId, platform, web, real.api, real.settings, real.ui);
    QElapsedTimer time;
    time.start();
    const AiResponse answer = resultOf(sendAiRequest(
        session, {.provider = AiProvider::openai, .key = "sk-abcdefgh1234", .body = "{}"}));
    QTEST(answer.error ? int(*answer.error) : -1, "error");
    QTEST(int(web->asked.size()), "requests");
    QFETCH(int, atLeast);
    QVERIFY(time.elapsed() >= atLeast && time.elapsed() < atLeast + 1500);
    QCOMPARE(web->asked[0].receiveTimeout, std::chrono::seconds(45));
    QVERIFY((web->asked[0].headers ==
        HttpRequest::Headers{{"Authorization", "Bearer sk-abcdefgh1234"}}));
    if (!answer.error) QCOMPARE(answer.body["id"], 7);
}

void TestAiRequest::doesNotWaitForWhoHasLeft() {
    server_.injectFault({.path = "/openai/v1/responses", .status = 503});
    std::stop_source stop;
    const auto answer = sendAiRequest(*learner_->app->session,
        {.provider = AiProvider::openai,
            .key = "sk-abcdefgh1234",
            .body = "{}",
            .stop = stop.get_token()});
    QTRY_COMPARE(server_.requests("POST", "/openai/v1/responses").size(), 1u);
    QTest::qWait(100);
    stop.request_stop();
    QElapsedTimer time;
    time.start();
    resultOf(answer);
    QVERIFY(time.elapsed() < 100);
    QCOMPARE(server_.requests("POST", "/openai/v1/responses").size(), 1u);
}

QTEST_MAIN(TestAiRequest)
#include "test_ai_request.moc"
