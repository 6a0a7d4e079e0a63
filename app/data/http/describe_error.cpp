#include "describe_error.h"
#include "api_failure.h"
#include <cxxabi.h>

static QString nameOf(const std::type_info &type) {
    int status = 0;
    const std::unique_ptr<char, decltype(&free)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), free);
    return status == 0 ? name.get() : type.name();
}

static QString nameOf(HttpFailure::Kind kind) {
    switch (kind) {
    case HttpFailure::ConnectionTimeout: return "connectionTimeout";
    case HttpFailure::ReceiveTimeout: return "receiveTimeout";
    case HttpFailure::BadCertificate: return "badCertificate";
    case HttpFailure::BadResponse: return "badResponse";
    case HttpFailure::Cancelled: return "cancelled";
    case HttpFailure::ConnectionError: return "connectionError";
    case HttpFailure::Unknown: return "unknown";
    }
    return {};
}

QString describeError(std::exception_ptr failure) {
    if (const auto answer = apiFailureOf(failure))
        return QString("HTTP %1 %2")
            .arg(answer->statusCode)
            .arg(answer->code.value_or(""))
            .trimmed();
    try {
        std::rethrow_exception(failure);
    } catch (const HttpFailure &http) {
        return "HttpFailure." + nameOf(http.kind);
    } catch (const std::exception &other) { return nameOf(typeid(other)); }
}
