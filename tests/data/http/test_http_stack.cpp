#include "core/waiting.h"
#include "data/http/api_failure.h"
#include "core/http/curl_client.h"
#include "core/date_time.h"
#include "data/http/http_stack.h"
#include "core/http/fake_http.h"
#include "devserver/dev_server.h"
#include "result_of.h"
#include <QTemporaryDir>
#include <QtTest>

using namespace std::chrono_literals;

static const HttpRequest login{.method = "POST",
    .path = "/v1/auth/login",
    .json = R"({"email":"a@b.c","password":"kotoba42"})"};

/// A signed-in session on a real server. Delays between retries are recorded instead of waited for.
struct Signed {
    DevServer server;
    MemoryStore secrets;
    QTemporaryDir folder;
    Preferences preferences{folder.path()};
    CurlClient transport;
    int expired = 0;
    std::vector<int> pauses;
    HttpStack http = stack(transport, secrets);

    Signed() {
        server.addAccount("a@b.c", "kotoba42");
        signIn();
    }
    /// The name of the session is written in the background.
    bool isStored() const {
        QFile name(folder.filePath("session"));
        return secrets.values.value("cj..index").section('\n', 0, 0) ==
            (name.open(QFile::ReadOnly) ? QString::fromUtf8(name.readAll()) : "");
    }
    HttpStack stack(HttpClient &transport, SecureStore &secrets) {
        (void)waitUntil([this] { return isStored(); });
        return HttpStack(
            transport, secrets, preferences, folder.path(), QByteArray::fromStdString(server.url()),
            "1.0", [this](bool) { ++expired; },
            [this](QObject &owner, auto time) {
                pauses.push_back(int(time.count()));
                return pause(owner, 0ms);
            });
    }
    void signIn() { resultOf(http.send(login)); }
    size_t count(const char *method, const char *path) const {
        return server.requests(method, path).size();
    }

    /// The status of the response, or a negative code for a failure.
    int send(HttpRequest request) { return outcomeOf(http.send(std::move(request))); }
    static int outcomeOf(const Task<HttpResponse> &task) {
        try {
            return resultOf(task).status;
        } catch (const HttpFailure &failure) {
            return failure.answer ? failure.status() : -1 - failure.kind;
        }
    }
};

static const HttpRequest readMe{.path = "/v1/auth/me"};
static HttpRequest change(const char *path = "/v1/feedback") {
    return {.method = "POST", .path = path, .json = R"({"message":"안녕","category":null})"};
}

class TestHttpStack : public QObject {
    Q_OBJECT
private slots:
    void sharesOneRefresh();
    void rejectedRefreshEndsSessionOnce();
    void failedRefreshKeepsSession();
    void loginIsNeverRefreshed();
    void retriesReads_data();
    void retriesReads();
    void doesNotRetryWrites_data();
    void doesNotRetryWrites();
    void doesNotRetryTimeouts();
    void dropsResponseOfEarlierSession();
    void requestBetweenSessionsAffectsNeither();
    void lateRejectionKeepsNewSession_data();
    void lateRejectionKeepsNewSession();
    void lateRefreshKeepsNewSession();
    void logoutEndsSessionOnServer_data();
    void logoutEndsSessionOnServer();
    void sessionSurvivesRestart();
    void cookiesExpireByServerClock();
    void correctsClockByServer();
    void lockedKeychainFailsRequest();
    void askingKeychainDoesNotBlock();
    void classifiesServerFailures_data();
    void classifiesServerFailures();
};

void TestHttpStack::sharesOneRefresh() {
    Signed s;
    s.server.forward(16min);
    s.server.injectFault({.path = "/v1/study/due-count", .delay = 300ms, .times = 1});
    const auto one = s.http.send(readMe),
               other = s.http.send(
                   {.path = QByteArray::fromStdString(s.server.url()) + "/v1/study/due-count"});
    const auto picture = s.http.send({.method = "POST",
        .path = "/v1/profile/avatar",
        .form = {{"file", "me.png", "image/png", "\x89PNG\r\n"}}});
    for (const auto &task : {one, other, picture}) QCOMPARE(Signed::outcomeOf(task), 200);
    QCOMPARE(s.count("POST", "/v1/auth/refresh"), 1u);
    QCOMPARE(s.expired, 0);
    const auto replayed = s.server.requests("GET", "/v1/auth/me");
    QCOMPARE(replayed.size(), 2u);
    QVERIFY(replayed[0].header("cookie") != replayed[1].header("cookie"));
}

void TestHttpStack::rejectedRefreshEndsSessionOnce() {
    Signed s;
    s.server.forward(24h * 60);
    const auto one = s.http.send(readMe), other = s.http.send({.path = "/v1/study/due-count"});
    QCOMPARE(Signed::outcomeOf(one), 401);
    QCOMPARE(Signed::outcomeOf(other), 401);
    QCOMPARE(s.expired, 1);
    QCOMPARE(s.secrets.values.value("cj..index"), "");
    s.signIn();  // without any effect of the expired session
    QCOMPARE(s.send(readMe), 200);
}

void TestHttpStack::failedRefreshKeepsSession() {
    Signed s;
    s.server.forward(16min);
    for (const dev::Fault &fault :
        {dev::Fault{.status = 500}, {.status = 403, .body = "<html>Welcome to our hotel</html>"}}) {
        s.server.injectFault(
            {.path = "/v1/auth/refresh", .status = fault.status, .body = fault.body, .times = 1});
        QCOMPARE(s.send(readMe), 401);
        QCOMPARE(s.expired, 0);
    }
    QCOMPARE(s.send(readMe), 200);
}

void TestHttpStack::loginIsNeverRefreshed() {
    Signed s;
    QCOMPARE(s.send({.method = "POST",
                 .path = "/v1/auth/login",
                 .json = R"({"email":"a@b.c","password":"wrong"})"}),
        401);
    QCOMPARE(s.count("POST", "/v1/auth/refresh"), 0u);
}

void TestHttpStack::retriesReads_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<int>("requests");
    for (const int status : {502, 503, 504, 520, 527}) QTest::addRow("%d", status) << status << 4;
    for (const int status : {429, 500, 501, 519, 528}) QTest::addRow("%d", status) << status << 1;
    QTest::newRow("connection closed") << 0 << 4;
}

void TestHttpStack::retriesReads() {
    QFETCH(int, status);
    QFETCH(int, requests);
    Signed s;
    s.server.injectFault({.path = "/v1/auth/me",
        .status = status,
        .drop = status ? dev::Fault::No : dev::Fault::BeforeWork});
    QCOMPARE(s.send(readMe), status ? status : -1 - HttpFailure::ConnectionError);
    QCOMPARE(s.count("GET", "/v1/auth/me"), size_t(requests));
    QCOMPARE(s.pauses, requests == 4 ? std::vector<int>({300, 900, 2700}) : std::vector<int>());
}

void TestHttpStack::doesNotRetryWrites_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<int>("drop");
    QTest::newRow("unavailable") << 503 << int(dev::Fault::No);
    QTest::newRow("slow") << 0 << int(dev::Fault::No);
    QTest::newRow("closed before the work") << 0 << int(dev::Fault::BeforeWork);
    QTest::newRow("closed after the work") << 0 << int(dev::Fault::AfterWork);
}

void TestHttpStack::doesNotRetryWrites() {
    QFETCH(int, status);
    QFETCH(int, drop);
    Signed s;
    QCOMPARE(s.send(readMe), 200);  // leaves a reusable connection
    s.server.injectFault(
        {.method = "POST", .delay = 300ms, .status = status, .drop = dev::Fault::Drop(drop)});
    HttpRequest feedback = change();
    feedback.receiveTimeout = status || drop ? 10s : 100ms;
    QCOMPARE(s.send(feedback),
        status ? status : -1 - (drop ? HttpFailure::ConnectionError : HttpFailure::ReceiveTimeout));
    QTest::qWait(500);
    QCOMPARE(s.count("POST", "/v1/feedback"), 1u);
}

void TestHttpStack::doesNotRetryTimeouts() {
    Signed s;
    s.server.injectFault({.path = "/v1/auth/me", .delay = 600ms});
    QCOMPARE(
        s.send({.path = "/v1/auth/me", .receiveTimeout = 200ms}), -1 - HttpFailure::ReceiveTimeout);
    QTest::qWait(100);
    QCOMPARE(s.count("GET", "/v1/auth/me"), 1u);
}

void TestHttpStack::dropsResponseOfEarlierSession() {
    Signed s;
    s.server.forward(16min);
    s.server.injectFault({.path = "/v1/auth/refresh", .delay = 300ms, .times = 1});
    const auto late = s.http.send(readMe);
    QTRY_COMPARE(s.count("POST", "/v1/auth/refresh"), 1u);
    resultOf(s.http.forgetSession());
    QCOMPARE(Signed::outcomeOf(late), 401);
    QCOMPARE(s.secrets.values.value("cj..index"), "");  // the refreshed cookies arrived too late
    QCOMPARE(s.count("GET", "/v1/auth/me"), 1u);
}

void TestHttpStack::requestBetweenSessionsAffectsNeither() {
    struct Slow : MemoryStore {
        Task<> remove(QString key) override {
            co_await pause(owner, 100ms);
            values.remove(key);
        }
        QObject owner;
    };
    Signed s;
    Slow secrets;
    secrets.values = s.secrets.values;
    HttpStack http = s.stack(s.transport, secrets);
    QCOMPARE(Signed::outcomeOf(http.send(readMe)), 200);
    const auto forgotten = http.forgetSession();
    s.server.injectFault({.path = "/v1/auth/me", .delay = 500ms, .times = 1});
    const auto between = http.send(readMe);
    resultOf(forgotten);
    resultOf(http.send(login));
    QCOMPARE(Signed::outcomeOf(between), 401);
    QCOMPARE(s.expired, 0);
    QCOMPARE(Signed::outcomeOf(http.send(readMe)), 200);
}

void TestHttpStack::lateRejectionKeepsNewSession_data() {
    QTest::addColumn<QByteArray>("slower");
    QTest::newRow("the refusal comes after the sign-in") << QByteArray("/v1/auth/refresh");
    QTest::newRow("the refusal comes before it") << QByteArray("/v1/auth/login");
}

void TestHttpStack::lateRejectionKeepsNewSession() {
    QFETCH(QByteArray, slower);
    Signed s;
    resultOf(s.http.forgetSession());
    s.server.injectFault({.path = slower.toStdString(), .delay = 300ms, .times = 1});
    // a page that is about to close sends another request
    const auto late = s.http.send(readMe);
    QTRY_COMPARE(s.count("GET", "/v1/auth/me"), 1u);
    s.signIn();
    Signed::outcomeOf(late);
    QCOMPARE(s.send(readMe), 200);
}

/// The learner before left without signing out, and their session is refreshed when the network is
/// back.
void TestHttpStack::lateRefreshKeepsNewSession() {
    Signed s;
    s.server.addAccount("next@b.c", "kotoba42");
    s.server.forward(16min);
    s.server.injectFault({.path = "/v1/auth/refresh", .delay = 300ms, .times = 1});
    const auto late = s.http.send(readMe);
    QTRY_COMPARE(s.count("POST", "/v1/auth/refresh"), 1u);
    HttpRequest next = login;
    next.json.replace("a@b.c", "next@b.c");
    resultOf(s.http.send(next));
    QCOMPARE(Signed::outcomeOf(late), 401);
    QVERIFY(resultOf(s.http.send(readMe)).body.contains("next@b.c"));
    HttpStack restarted = s.stack(s.transport, s.secrets);
    QVERIFY(resultOf(restarted.send(readMe)).body.contains("next@b.c"));
}

void TestHttpStack::logoutEndsSessionOnServer_data() {
    QTest::addColumn<bool>("renewing");
    QTest::addColumn<int>("refusals");
    QTest::newRow("at once") << false << 0;
    QTest::newRow("when it must be renewed for that") << false << 1;
    QTest::newRow("while it is renewed") << true << 0;
}

void TestHttpStack::logoutEndsSessionOnServer() {
    struct Slow : CurlClient {
        Task<HttpResponse> send(HttpRequest request) override {
            const bool renewal = request.path.endsWith("/refresh");
            const HttpResponse answer = co_await CurlClient::send(request);
            if (renewal) co_await pause(*this, 300ms);
            co_return answer;
        }
    } slow;
    QFETCH(bool, renewing);
    QFETCH(int, refusals);
    Signed s;
    HttpStack http = s.stack(slow, s.secrets);
    QCOMPARE(Signed::outcomeOf(http.send(readMe)), 200);
    std::optional<Task<HttpResponse>> late;
    if (renewing) {
        const std::string before =
            s.server.rows("select accessHash from sessions")[0]["accessHash"];
        s.server.forward(16min);
        late = http.send(readMe);
        QTRY_VERIFY(s.server.rows("select accessHash from sessions")[0]["accessHash"] != before);
    }
    s.server.injectFault({.path = "/v1/auth/logout", .status = 401, .times = refusals});
    const auto logout = http.send({.method = "POST", .path = "/v1/auth/logout"});
    resultOf(http.forgetSession());
    QCOMPARE(Signed::outcomeOf(logout), 204);
    QCOMPARE(s.server.rows("select 1 from sessions").size(), 0u);
    QCOMPARE(s.expired, 0);
}

void TestHttpStack::sessionSurvivesRestart() {
    Signed s;
    HttpStack next = s.stack(s.transport, s.secrets);
    QCOMPARE(Signed::outcomeOf(next.send(readMe)), 200);
    QCOMPARE(s.server.requests("GET", "/v1/auth/me").back().header("x-requested-with"),
        "XMLHttpRequest");
    QVERIFY(QString::fromStdString(s.server.requests().back().header("user-agent"))
            .startsWith("Quelta/1.0 (macos "));
}

void TestHttpStack::cookiesExpireByServerClock() {
    Signed s;
    FakeHttp past;
    past.answer = [](auto &) {
        return HttpResponse{200,
            {{"date", "Wed, 01 Jan 2020 09:00:00 GMT"},
                {"set-cookie", "a=1; Path=/; Expires=Wed, 01 Jan 2020 09:15:00 GMT"}}};
    };
    MemoryStore secrets;
    HttpStack http = s.stack(past, secrets);
    for (int i = 0; i < 2; ++i) resultOf(http.send(readMe));
    QVERIFY(past.requests[1].headers.contains(std::pair<QByteArray, QByteArray>("Cookie", "a=1")));
}

void TestHttpStack::correctsClockByServer() {
    const QDateTime now = QDateTime::currentDateTimeUtc();
    const struct {
        QDateTime server, learned;
        QByteArray body = "{}";
    } cases[]{{now.addYears(-10), now.addYears(-10)}, {now.addSecs(60), now},
        {now.addYears(-50), now, "\n<html>Welcome to our hotel</html>"}};
    for (const auto &[server, learned, body] : cases) {
        FakeHttp http;
        http.answer = [=, date = server.toString(Qt::RFC2822Date).toLatin1()](
                          auto &) { return HttpResponse{200, {{"Date", date}}, body}; };
        Signed s;
        resultOf(s.stack(http, s.secrets).send(readMe));
        QVERIFY(std::abs(DateTime::now().local().secsTo(learned)) < 20);
    }
}

void TestHttpStack::lockedKeychainFailsRequest() {
    struct Locked : MemoryStore {
        Task<std::optional<QString>> read(QString) override {
            co_return throw SecureStoreFailure("locked"), std::nullopt;
        }
    } secrets;
    Signed s;
    QCOMPARE(
        Signed::outcomeOf(s.stack(s.transport, secrets).send(readMe)), -1 - HttpFailure::Unknown);
}

/// A keychain that waits for its password.
struct AskingStore : MemoryStore {
    Task<> write(QString, QString) override { return typed.wait(); }
    Promise<void> typed;
};

void TestHttpStack::askingKeychainDoesNotBlock() {
    Signed s;
    AskingStore secrets;
    HttpStack http = s.stack(s.transport, secrets);
    resultOf(http.send(login));
    s.server.forward(16min);
    QCOMPARE(Signed::outcomeOf(http.send(readMe)), 200);
}

void TestHttpStack::classifiesServerFailures_data() {
    QTest::addColumn<QByteArray>("body");
    QTest::addColumn<QString>("code");
    QTest::addColumn<QString>("errors");
    QTest::addColumn<QString>("detail");
    QTest::newRow("all of it")
        << QByteArray(
               R"({"code":"DUPLICATE_WORD","errors":{"term":"gone","age":3,"more":["a","b"]},"detail":"No"})")
        << "DUPLICATE_WORD" << "term=gone age=3 more=[a, b]" << "No";
    QTest::newRow("a code of another form")
        << QByteArray(R"({"code":"duplicate","errors":["a"],"detail":5})") << "" << "" << "";
    QTest::newRow("a code that is too long")
        << QByteArray(R"({"code":")" + QByteArray(65, 'A') + "\"}") << "" << "" << "";
    QTest::newRow("no JSON") << QByteArray("<html>") << "" << "" << "";
    QTest::newRow("nested without end")
        << QByteArray(R"({"errors":{"a":)" + QByteArray(100'000, '[')) << "" << "" << "";
    QTest::newRow("half a letter")
        << QByteArray(R"({"detail":"\ud800"})") << "" << "" << QString(QChar::ReplacementCharacter);
    QTest::newRow("nothing") << QByteArray() << "" << "" << "";
}

void TestHttpStack::classifiesServerFailures() {
    QFETCH(QByteArray, body);
    const auto read =
        apiFailureOf(std::make_exception_ptr(HttpFailure(HttpResponse{409, {}, body})));
    QVERIFY(read);
    QCOMPARE(read->statusCode, 409);
    QTEST(read->code.value_or(""), "code");
    QTEST(read->detail.value_or(""), "detail");
    QStringList errors;
    for (const auto &[field, message] : read->errors) errors += field + "=" + message;
    QTEST(errors.join(' '), "errors");
    const auto missing = [](const char *answer) {
        return answered(std::make_exception_ptr(HttpFailure(HttpResponse{404, {}, answer})), 404);
    };
    QVERIFY(missing("") && missing("{}") && !missing("<html>Welcome to our hotel</html>"));
    const auto isLost = [](int status, const char *answer) {
        return unanswered(std::make_exception_ptr(HttpFailure(HttpResponse{status, {}, answer})));
    };
    QVERIFY(isLost(504, "<html>Gateway Timeout</html>") && isLost(504, "") &&
        !isLost(504, R"({"code":"SLOW"})") && !isLost(503, "<html>"));
    const auto gone = [](const char *answer) {
        return isNotFound(std::make_exception_ptr(HttpFailure(HttpResponse{404, {}, answer})));
    };
    QVERIFY(gone(R"({"code":"NOT_FOUND"})"));
    for (const char *gateway : {"", "{}", R"({"message":"no Route matched."})", "<html>"})
        QVERIFY(!gone(gateway));
    QVERIFY(
        !apiFailureOf(std::make_exception_ptr(HttpFailure(HttpFailure::ConnectionError, "off"))));
    QVERIFY(!apiFailureOf(std::make_exception_ptr(std::runtime_error("other"))));
}

QTEST_GUILESS_MAIN(TestHttpStack)
#include "test_http_stack.moc"
