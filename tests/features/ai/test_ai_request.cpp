#include "features/ai/chat/ai_request.h"
#include "learner.h"
#include "result_of.h"

/// Sends prepared responses, and repeats the last one.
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

/// A session whose requests outside get prepared answers.
struct PreparedSession {
    PreparedSession(const Session &real, QList<HttpFailure> answers)
        : web(std::make_shared<PreparedAnswers>(std::move(answers))), platform(real.platform) {
        platform.web = web;
        session.emplace(real.userId, platform, web, real.api, real.settings, real.ui);
    }
    const std::shared_ptr<PreparedAnswers> web;
    Platform platform;
    std::optional<Session> session;
};

/// Ends each pause at once, and tells how many milliseconds they would have taken.
static QList<int> skipPauses(Session &session, const Task<AiResponse> &answer) {
    QList<int> pauses;
    while (!answer.settled()) {
        auto *timer = session.findChild<QTimer *>();
        if (timer && timer->interval() > 0) {
            pauses += timer->interval();
            timer->start(0);
        }
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    return pauses;
}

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
        R"({"id": 7, "error": {}})"});
}
/// The page of a filter, proxy or captive portal.
static HttpFailure page(int status) {
    return HttpFailure(HttpResponse{
        status, {{"Content-Type", "text/html; charset=utf-8"}}, "<html>Sign in</html>"});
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
    QTest::addColumn<QList<int>>("pauses");  // milliseconds, more or less a fifth
    QTest::addColumn<int>("error");          // an AiError, or -1
    const auto add = [](const char *name, QList<HttpFailure> answers, QList<int> pauses,
                         std::optional<AiError> error) {
        QTest::newRow(name) << answers << pauses << (error ? int(*error) : -1);
    };
    add("answered", {refusal(200)}, {}, {});
    add("busy for a moment", {refusal(503, "0.1"), refusal(429, "10"), refusal(200)}, {100, 10000},
        {});
    add("busy for long", {refusal(503)}, {1000, 3000}, AiError::unavailable);
    add("asked to wait too long", {refusal(429, "10.001")}, {}, AiError::rateLimited);
    add("asked for nothing that can be read", {refusal(429, "Thu, 24 Dec"), refusal(200)}, {1000},
        {});
    add("out of reach", {unreached}, {1000}, AiError::network);
    add("silent", {silent}, {}, AiError::timeout);
    add("sent elsewhere", {refusal(302)}, {}, AiError::unexpected);
    add("refused", {refusal(401)}, {}, AiError::auth);
    for (const int status : {302, 401, 403, 404, 407, 511})
        add("answered by a filter", {page(status)}, {1000}, AiError::network);
    add("answered by a captive portal", {page(200)}, {}, AiError::network);
}

void TestAiRequest::knowsWhenToAskAgain() {
    QFETCH(QList<HttpFailure>, answers);
    PreparedSession prepared(*learner_->app->session, answers);
    const auto &web = prepared.web;
    const auto task = sendAiRequest(*prepared.session,
        {.provider = AiProvider::openai, .key = "sk-abcdefgh1234", .body = "{}"});
    const QList<int> taken = skipPauses(*prepared.session, task);
    const AiResponse answer = resultOf(task);
    QTEST(answer.error ? int(*answer.error) : -1, "error");
    QFETCH(QList<int>, pauses);
    QCOMPARE(taken.size(), pauses.size());
    for (qsizetype i = 0; i < pauses.size(); ++i)
        QVERIFY(taken[i] >= pauses[i] * 0.8 && taken[i] <= pauses[i] * 1.2);
    QCOMPARE(web->asked.size(), pauses.size() + 1);
    QCOMPARE(web->asked[0].receiveTimeout, std::chrono::seconds(45));
    QVERIFY((web->asked[0].headers ==
        HttpRequest::Headers{{"Authorization", "Bearer sk-abcdefgh1234"}}));
    if (!answer.error) QCOMPARE(answer.body["id"], 7);
}

void TestAiRequest::doesNotWaitForWhoHasLeft() {
    PreparedSession prepared(*learner_->app->session, {refusal(503)});
    std::stop_source stop;
    const auto answer = sendAiRequest(*prepared.session,
        {.provider = AiProvider::openai,
            .key = "sk-abcdefgh1234",
            .body = "{}",
            .stop = stop.get_token()});
    QCoreApplication::processEvents();
    QVERIFY(!answer.settled());  // it pauses before the next try
    stop.request_stop();
    QCoreApplication::processEvents();
    QVERIFY(answer.settled());
    QCOMPARE(prepared.web->asked.size(), 1);
}

QTEST_MAIN(TestAiRequest)
#include "test_ai_request.moc"
