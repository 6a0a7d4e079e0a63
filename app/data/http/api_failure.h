#pragma once
#include "core/http/http.h"

/// An error response. Those of our server always have a code, by which they differ from those of
/// gateways and captive portals.
struct ApiFailure {
    using Errors = QList<std::pair<QString, QString>>;
    int statusCode = 0;
    std::optional<QString> code = {};  // such as "DUPLICATE_WORD"
    Errors errors = {};                // messages by field, in the order of the response
    std::optional<QString> detail = {};
};

/// Whether a response, also a successful one, is the page of a gateway or captive portal: our
/// server only sends JSON or nothing.
bool isForeignPage(const HttpResponse &answer);
/// Returns nothing if the failure isn't a response.
std::optional<ApiFailure> apiFailureOf(std::exception_ptr failure);
/// Whether our server responded with this status and, if given, this error code. Only the server
/// knows that something is missing (404) or that the session has ended (401).
bool answered(std::exception_ptr failure, int status, const char *code = nullptr);
/// Whether our server rejected the request for good, so that a retry is useless.
bool rejectedForGood(std::exception_ptr failure);
/// Whether there was no response of the server, or only that of a gateway which has lost it. The
/// request may still have been processed.
bool unanswered(std::exception_ptr failure);
/// Whether the server may have made the change whose response got lost.
bool mayBeDone(std::exception_ptr failure);
