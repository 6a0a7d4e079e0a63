#include "claude_errors.h"
#include <QRegularExpression>

namespace {

/// The properties of an error that determine its kind. Some are only in the message.
struct Facts {
    explicit Facts(const Json &error) {
        if (const Json &given = entryOf(error, "type"); given.is_string())
            type = QString::fromStdString(given);
        if (const Json &given = entryOf(error, "message"); given.is_string())
            message = QString::fromStdString(given);
    }
    bool says(const char *pattern) const {
        return message.contains(
            QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption));
    }
    bool noCredit() const { return says("credit balance|billing|spend limit|usage limit"); }
    bool tooLong() const { return says("prompt is too long|context window|too many tokens"); }
    bool aboutAttachment() const { return says("\\b(pdfs?|pages?|documents?|files?|images?)\\b"); }
    QString type, message;
};

}  // namespace

AiError claudeHttpError(int status, const Json &error) {
    const Facts facts(error);
    switch (status) {
    case 401: return AiError::auth;
    case 402: return AiError::billing;
    case 403: return AiError::permission;
    case 404: return AiError::modelUnavailable;
    case 413: return facts.aboutAttachment() ? AiError::attachmentRejected : AiError::inputTooLarge;
    case 429: return facts.noCredit() ? AiError::billing : AiError::rateLimited;
    case 400:
        if (facts.noCredit() || facts.type == "billing_error") return AiError::billing;
        if (facts.tooLong()) return AiError::inputTooLarge;
        return facts.aboutAttachment() ? AiError::attachmentRejected : AiError::badRequest;
    case 500:
    case 502:
    case 503:
    case 504:
    case 529: return AiError::unavailable;
    }
    return AiError::unexpected;
}

AiError claudeStreamError(const Json &error) {
    static const QHash<QString, AiError> types{{"overloaded_error", AiError::unavailable},
        {"api_error", AiError::unavailable}, {"rate_limit_error", AiError::rateLimited},
        {"authentication_error", AiError::auth}, {"permission_error", AiError::permission},
        {"not_found_error", AiError::modelUnavailable}, {"billing_error", AiError::billing},
        {"request_too_large", AiError::inputTooLarge}};
    const Facts facts(error);
    if (types.contains(facts.type)) return types[facts.type];
    if (facts.noCredit()) return AiError::billing;
    if (facts.tooLong()) return AiError::inputTooLarge;
    if (facts.aboutAttachment()) return AiError::attachmentRejected;
    return facts.type == "invalid_request_error" ? AiError::badRequest : AiError::unexpected;
}
