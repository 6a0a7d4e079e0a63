#include "api_failure.h"
#include "core/json/json.h"
#include <QRegularExpression>

/// Formats a value for the message.
static QString textOf(const Json &value) {
    if (value.is_string()) return QString::fromStdString(value.get_ref<const std::string &>());
    if (!value.is_structured()) return jsonText(value);
    QStringList items;
    for (const auto &[key, item] : value.items())
        items +=
            (value.is_object() ? QString::fromStdString(key) + ": " : QString()) + textOf(item);
    const QString joined = items.join(", ");
    return value.is_object() ? "{" + joined + "}" : "[" + joined + "]";
}

static std::optional<QString> stringIn(const Json &object, const char *key) {
    const auto found = object.find(key);
    if (found == object.end() || !found->is_string()) return {};
    return textOf(*found);
}

bool isForeignPage(const HttpResponse &answer) {
    const QByteArray start = answer.body.left(100).trimmed();
    return !start.isEmpty() && !start.startsWith('{') && !start.startsWith('[');
}

std::optional<ApiFailure> apiFailureOf(std::exception_ptr failure) {
    ApiFailure read;
    Json body;
    try {
        std::rethrow_exception(failure);
    } catch (const HttpFailure &met) {
        if (!met.answer) return {};
        read.statusCode = met.status();
        read.isForeign = isForeignPage(*met.answer);
        try {
            body = parseJson(met.answer->body);
        } catch (const JsonError &) {}
    } catch (...) { return {}; }
    if (!body.is_object()) return read;
    static const QRegularExpression codeForm(R"(\A[A-Z][A-Z0-9_]{0,63}\z)");
    read.code = stringIn(body, "code");
    if (read.code && !codeForm.match(*read.code).hasMatch()) read.code.reset();
    read.detail = stringIn(body, "detail");
    if (const auto errors = body.find("errors"); errors != body.end() && errors->is_object())
        for (const auto &[field, message] : errors->items())
            read.errors.append({QString::fromStdString(field), textOf(message)});
    return read;
}

bool answered(std::exception_ptr failure, int status, const char *code) {
    const auto answer = failure ? apiFailureOf(failure) : std::nullopt;
    if (!answer || answer->statusCode != status || answer->isForeign) return false;
    return !code || answer->code == QLatin1String(code);
}

bool isNotFound(std::exception_ptr failure) {
    return answered(failure, 404) && apiFailureOf(failure)->code;
}

bool isWorthRetrying(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const HttpFailure &) {
        const auto answer = apiFailureOf(failure);
        if (!answer || !answer->code) return true;
        const int status = answer->statusCode;
        return status < 400 || status >= 500 || status == 401 || status == 408 || status == 429;
    } catch (const JsonError &) {
        return true;  // a captive portal, with the status of a success
    } catch (const std::exception &) { return false; }
}

bool isGatewayStatus(int status) {
    return (status >= 502 && status <= 504) || (status >= 520 && status <= 527);
}

bool unanswered(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const HttpFailure &http) {
        // a gateway has lost the response; 503 refuses the request
        if (isGatewayStatus(http.status()) && http.status() != 503)
            return !apiFailureOf(failure)->code;
        // a captive portal responds in place of the server
        return http.kind == HttpFailure::ConnectionError ||
            http.kind == HttpFailure::ConnectionTimeout ||
            http.kind == HttpFailure::ReceiveTimeout || http.kind == HttpFailure::BadCertificate;
    } catch (const std::exception &) { return false; }
}

bool isFromPortal(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const JsonFormatError &) {
        return true;  // with the status of a success
    } catch (const HttpFailure &http) {
        const int status = http.status();
        return (status >= 300 && status < 400) || status == 407 || status == 511 ||
            (status >= 400 && status < 500 && isForeignPage(*http.answer));
    } catch (const std::exception &) { return false; }
}

bool mayBeDone(std::exception_ptr failure) {
    try {
        if (unanswered(failure)) std::rethrow_exception(failure);
    } catch (const HttpFailure &http) { return http.arrived; }
    return false;
}
