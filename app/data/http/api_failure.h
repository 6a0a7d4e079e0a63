#pragma once
#include "core/http/http.h"

/// What the server said of a request that failed.
struct ApiFailure {
    using Errors = QList<std::pair<QString, QString>>;
    int statusCode = 0;
    std::optional<QString> code = {};  // such as "DUPLICATE_WORD"
    Errors errors = {};                // a message for each field, in the server's order
    std::optional<QString> detail = {};
};

/// Nothing for every failure that is no answer of the server.
std::optional<ApiFailure> apiFailureOf(std::exception_ptr failure);
/// Whether the server answered with this status and, where one is given, this code.
bool answered(std::exception_ptr failure, int status, const char *code = nullptr);
/// Whether nobody answered, as without a network. The request may have arrived all the same.
bool unanswered(std::exception_ptr failure);
