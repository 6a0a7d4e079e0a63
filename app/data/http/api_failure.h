#pragma once
#include "core/http/http.h"

/// The error response of the server.
struct ApiFailure {
    using Errors = QList<std::pair<QString, QString>>;
    int statusCode = 0;
    std::optional<QString> code = {};  // such as "DUPLICATE_WORD"
    Errors errors = {};                // messages by field, in the order of the response
    std::optional<QString> detail = {};
    bool isForeign = false;  // the page of a gateway or captive portal
};

/// Whether a response is the page of a gateway or captive portal: our server only sends JSON or
/// nothing.
bool isForeignPage(const HttpResponse &answer);
/// Returns nothing if the failure isn't a response of the server.
std::optional<ApiFailure> apiFailureOf(std::exception_ptr failure);
/// Whether the server responded with this status and, if given, this error code. The pages of
/// gateways and captive portals don't count: only the server knows that something is missing (404)
/// or that the session has ended (401).
bool answered(std::exception_ptr failure, int status, const char *code = nullptr);
/// Whether our server says that a word, a wordbook or anything else doesn't exist any more. A
/// gateway that can't reach the server also responds with 404, but without an error code. Only who
/// reads what may never have been there asks for `answered(failure, 404)`.
bool isNotFound(std::exception_ptr failure);
/// Whether the same request may succeed later, so that a queue keeps it: unless the server has
/// rejected it for good. Gateways and captive portals use the same statuses, but no error codes of
/// our server.
bool isWorthRetrying(std::exception_ptr failure);
/// Whether a gateway responds with this status if it can't reach the server.
bool isGatewayStatus(int status);
/// Whether there was no response of the server, or only the error page of a gateway. The request
/// may still have been processed.
bool unanswered(std::exception_ptr failure);
/// Whether a captive portal or proxy responded in place of the server, with its page or by leading
/// to it: the network wants a login.
bool isFromPortal(std::exception_ptr failure);
/// Whether the server may have made the change whose response got lost.
bool mayBeDone(std::exception_ptr failure);
