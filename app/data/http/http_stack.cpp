#include "http_stack.h"
#include "api_failure.h"
#include "core/date_time.h"
#include <QSysInfo>

using namespace std::chrono_literals;

static constexpr std::array retryDelays{300ms, 900ms, 2700ms};

/// The server expects "macos" for the desktop application on all platforms.
static QByteArray userAgent(const QString &version) {
    return "Quelta/" + version.toUtf8() + " (macos " + QSysInfo::productVersion().toUtf8() + ")";
}

static bool isSignIn(const HttpRequest &request) {
    return request.path.contains("/v1/auth/login") ||
        request.path.contains("/v1/auth/google/signin");
}

/// Whether refreshing the session can help: not for signing in, for the refresh itself, or for
/// other servers.
static bool canRenew(const HttpRequest &request, const QByteArray &server) {
    const bool ours = request.path.startsWith('/') || request.path.startsWith(server + '/');
    return ours && !isSignIn(request) && !request.path.contains("/v1/auth/refresh");
}

/// The logout is sent even after the local session has ended.
static bool isLogout(const HttpRequest &request) {
    return request.path.contains("/v1/auth/logout");
}

static bool isTransient(const HttpRequest &request, const HttpFailure &failure) {
    if (request.method != "GET") return false;
    const int status = failure.status();
    return status ? isGatewayStatus(status) : failure.kind == HttpFailure::ConnectionError;
}

/// The `Date` header.
static std::optional<QDateTime> timeOf(const HttpResponse &answer) {
    const QString date = QString::fromLatin1(answer.header("date")).replace("GMT", "+0000");
    const auto time = QDateTime::fromString(date, Qt::RFC2822Date);
    return time.isValid() ? std::optional(time) : std::nullopt;
}

HttpStack::HttpStack(HttpClient &transport, SecureStore &secrets, const Preferences &preferences,
    const QString &folder, QByteArray server, const QString &version,
    std::function<void(bool)> expired, Wait wait)
    : transport_(transport),
      jar_(secrets, preferences, folder),
      server_(std::move(server)),
      fixedHeaders_{{"User-Agent", userAgent(version)}, {"X-Requested-With", "XMLHttpRequest"}},
      expired_(std::move(expired)),
      wait_(std::move(wait)) {
    if (jar_.holdsSession()) transport_.prepare();
}

Task<> HttpStack::forgetSession() {
    renewal_.reset();
    return jar_.forget();
}

Task<HttpResponse> HttpStack::send(HttpRequest request) {
    const Session session = jar_.session();
    // the refresh replaces the cookies that identify the session
    if (isLogout(request) && renewal_) co_await *renewal_;
    const auto ended = [&] { return session != jar_.session() && !isLogout(request); };
    bool renewed = false;
    for (size_t retries = 0;;) {
        const int renewals = renewals_;
        if (ended()) throw HttpFailure(HttpFailure::Cancelled, "The session has ended");
        std::optional<HttpFailure> failure;
        try {
            co_return co_await exchange(request, session);
        } catch (const HttpFailure &met) { failure = met; } catch (const SecureStoreFailure &met) {
            throw HttpFailure(HttpFailure::Unknown, met.what());
        }
        if (failure->status() == 401 && !renewed && canRenew(request, server_) && !ended()) {
            // otherwise the session was refreshed after this request had been sent
            renewed = renewals != renewals_ || co_await renewal(session) == Renewal::Renewed;
            if (!renewed || ended()) throw *failure;
        } else if (isTransient(request, *failure) && retries < retryDelays.size()) {
            co_await wait_(*this, retryDelays[retries++]);
        } else throw *failure;
    }
}

/// Sends a request once, with the current cookies.
Task<HttpResponse> HttpStack::exchange(HttpRequest request, Session session) {
    co_await jar_.opened();
    if (request.path.startsWith('/')) request.path.prepend(server_);
    const QUrl url = QUrl::fromEncoded(request.path);
    request.headers += fixedHeaders_;
    if (const QByteArray cookies = session->header(url); !cookies.isEmpty())
        request.headers.append({"Cookie", cookies});

    std::optional<HttpFailure> failure;
    HttpResponse answer;
    try {
        answer = co_await transport_.send(request);
    } catch (const HttpFailure &met) {
        failure = met;
        answer = met.answer.value_or(HttpResponse());
    }
    // the response may have arrived before that, but its cookies must not replace the session
    if (request.stop.stop_requested())
        throw HttpFailure(HttpFailure::Cancelled, "The request was cancelled");
    // a captive portal may respond with success, a wrong time and cookies of its own
    const HttpResponse head = isForeignPage(answer) ? HttpResponse() : answer;
    const auto time = timeOf(head);
    if (time && !failure && !answer.body.isEmpty() && request.path.startsWith(server_ + '/'))
        syncClock(Moment(std::chrono::milliseconds(time->toMSecsSinceEpoch())));
    QList<QByteArray> set;
    for (const auto &[name, value] : head.headers)
        if (name.compare("set-cookie", Qt::CaseInsensitive) == 0) set += value;
    if (!set.isEmpty()) {
        if (isSignIn(request) && !failure) {
            renewal_.reset();
            session = jar_.begin();
        }
        session->take(url, set, time.value_or(QDateTime::currentDateTimeUtc()));
        // not awaited, since the keychain may be asking for a password
        if (session == jar_.session()) jar_.save().detach();
    }
    if (failure) throw *failure;
    co_return answer;
}

Task<HttpStack::Renewal> HttpStack::renewal(Session session) {
    if (session != jar_.session()) return renew(session);
    if (!renewal_ || renewal_->settled()) renewal_ = renew(session);
    return *renewal_;
}

/// Refreshes the session once for all failed requests. A rejection ends the session. Without an
/// error code it may be that of a proxy or captive portal: then the cookies are kept.
Task<HttpStack::Renewal> HttpStack::renew(Session session) {
    std::optional<ApiFailure> refusal;
    try {
        co_await exchange({.method = "POST", .path = "/v1/auth/refresh"}, session);
        ++renewals_;
        co_return Renewal::Renewed;
    } catch (const HttpFailure &) {
        refusal = apiFailureOf(std::current_exception());
    } catch (const SecureStoreFailure &) {
        // can't refresh without cookies
    }
    const bool refused = refusal && !refusal->isForeign &&
        (refusal->statusCode == 401 || refusal->statusCode == 403);
    if (!refused) co_return Renewal::Unreachable;
    if (session != jar_.session()) co_return Renewal::Rejected;
    try {
        // otherwise there is nothing to delete, and somebody may just be signing in
        if (refusal->code && jar_.holdsSession()) co_await forgetSession();
    } catch (const SecureStoreFailure &) {
        // harmless, since the server has already rejected these cookies
    }
    expired_(refusal->statusCode == 401 && refusal->code == "ACCOUNT_DELETED");
    co_return Renewal::Rejected;
}
