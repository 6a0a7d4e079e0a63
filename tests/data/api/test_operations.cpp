#include "data/api/quelta_api_client.h"
#include "data/fake_http.h"
#include "data/json/codec.h"
#include "result_of.h"
#include <QtTest>

/// What one operation sends, and an answer that it understands.
struct Operation {
    const char *request;
    const char *body;
    const char *answer;  // empty where it is not read
    std::function<QByteArray(QueltaApiClient &)> understood;

    template <class Call>
    Operation(const char *request, const char *body, const char *answer, Call call) : request(request), body(body), answer(answer) {
        understood = [call](QueltaApiClient &api) {
            const auto task = call(api);
            if constexpr (std::same_as<decltype(task), const Task<>>) return resultOf(task), QByteArray();
            else return jsonText(encode(resultOf(task)));
        };
    }
};

// Every key that the server may send, so that each has its place.
static const auto user = R"({"appleLinked":false,"avatarUrl":"https://a/1.jpg","consentRequired":true,"email":"a@b.c",)"
    R"("emailVerified":true,"googleLinked":true,"id":"u1","nickname":"Mina","passwordSet":true})";
static const auto profile = R"({"avatarUrl":"https://a/1.jpg","jlptLevel":3,"nickname":"Mina","studyPurpose":"travel"})";
static const auto consent = R"({"privacyAgreedAt":"2026-01-02T03:04:05.000Z","storageAgreedAt":null,"termsAgreedAt":"2026-01-02T03:04:05.000006Z"})";
static const auto extension = R"({"clientName":"Browser","expiresAt":"2026-01-02T03:04:05.000Z","requestId":"r1","status":"pending","userCode":"AB-12"})";

static const std::vector<Operation> operations = {
    {"GET /v1/auth/me", "", user, [](auto &api) { return api.authController().me(); }},
    {"POST /v1/auth/login", R"({"email":"a@b.c","password":"pw"})", user,
     [](auto &api) { return api.authController().login({"a@b.c", "pw"}); }},
    {"POST /v1/auth/signup", R"({"email":"a@b.c","jlptLevel":5,"nickname":null,"password":"pw","privacyAgreed":true,"termsAgreed":true})", "{}",
     [](auto &api) { return api.authController().signup({"a@b.c", 5, {}, "pw", true, true}); }},
    {"POST /v1/auth/logout", "", "", [](auto &api) { return api.authController().logout(); }},
    {"POST /v1/auth/password-reset/request", R"({"email":"a@b.c"})", "{}",
     [](auto &api) { return api.authController().passwordResetRequest({"a@b.c"}); }},
    {"POST /v1/auth/verify-email/resend", R"({"email":"a@b.c"})", "{}",
     [](auto &api) { return api.authController().resendVerification({"a@b.c"}); }},
    {"POST /v1/auth/password", R"({"currentPassword":null,"newPassword":"new"})", user,
     [](auto &api) { return api.authController().changePassword({.newPassword = "new"}); }},
    {"POST /v1/auth/apple/signin", R"({"authorizationCode":"code","identityToken":"token"})", user,
     [](auto &api) { return api.appleOAuthController().signInWithApple({"code", "token"}); }},
    {"POST /v1/auth/google/signin", R"({"idToken":"token"})", user, [](auto &api) { return api.googleOAuthController().signIn({"token"}); }},
    {"GET /v1/profile", "", profile, [](auto &api) { return api.profileController().getV1Profile(); }},
    {"PUT /v1/profile", R"({"avatarUrl":null,"jlptLevel":2,"nickname":null,"studyPurpose":null})", profile,
     [](auto &api) { return api.profileController().update({.jlptLevel = 2}); }},
    {"POST /v1/profile/apple-link", R"({"authorizationCode":"code","currentPassword":"pw","identityToken":"token"})", user,
     [](auto &api) { return api.profileController().linkApple({"code", "pw", "token"}); }},
    {"POST /v1/profile/google-link", R"({"currentPassword":"pw","idToken":"token"})", user,
     [](auto &api) { return api.profileController().linkGoogle({"pw", "token"}); }},
    {"POST /v1/profile/avatar", "file avatar.jpg image/jpeg JPEG", user,
     [](auto &api) { return api.avatarController().upload({.fileName = "avatar.jpg", .contentType = "image/jpeg", .content = "JPEG"}); }},
    {"POST /v1/account/consent/terms", "", consent, [](auto &api) { return api.accountController().consentTerms(); }},
    {"DELETE /v1/account", "", "", [](auto &api) { return api.accountController().delete2(); }},
    {"GET /v1/extension-auth/requests/r%2F1", "", extension,
     [](auto &api) { return api.extensionAuthController().getExtensionAuthRequest("r/1"); }},
    {"POST /v1/extension-auth/requests/r1/approve", "", extension,
     [](auto &api) { return api.extensionAuthController().approveExtensionAuthRequest("r1"); }},
    {"POST /v1/users/u2/block", "", "", [](auto &api) { return api.userBlockController().block("u2"); }},
};

class TestOperations : public QObject {
    Q_OBJECT
private slots:
    void sendsAndUnderstands_data();
    void sendsAndUnderstands();
};

void TestOperations::sendsAndUnderstands_data() {
    QTest::addColumn<const Operation *>("operation");
    for (const Operation &each : operations) QTest::newRow(each.request) << &each;
}

static QByteArray bodyOf(const HttpRequest &request) {
    QByteArray body = request.json;
    for (const FormPart &part : request.form) body += part.name + ' ' + part.fileName + ' ' + part.contentType + ' ' + part.content;
    return body;
}

void TestOperations::sendsAndUnderstands() {
    QFETCH(const Operation *, operation);
    FakeHttp server;
    server.answer = [&](auto &) { return HttpAnswer{.status = 200, .body = operation->answer}; };
    QueltaApiClient api(server);
    QCOMPARE(operation->understood(api), operation->answer);
    QCOMPARE(server.requests.size(), 1);
    QCOMPARE(server.requests[0].method + ' ' + server.requests[0].path, operation->request);
    QCOMPARE(bodyOf(server.requests[0]), operation->body);
}

QTEST_GUILESS_MAIN(TestOperations)
#include "test_operations.moc"
