/*
 * Maps OpenAI's error objects to the app's own kinds of error. Both entry points collect the same
 * `Facts` first. For HTTP errors the status decides and the facts only split the ambiguous ones,
 * while a stream has no status and depends on codes and types alone. The first match wins in both,
 * so the order of the tests matters.
 */
#include "openai_errors.h"
#include <QRegularExpression>

namespace {

/// The properties of an error that determine its kind.
struct Facts {
    explicit Facts(const Json &error)
        : code(text(error, "code")),
          type(text(error, "type")),
          param(text(error, "param")),
          message(text(error, "message")) {}
    // A property that is missing, null or not a string becomes an empty string, so the comparisons
    // below fail without special cases.
    static QString text(const Json &error, const char *name) {
        const Json &value = entryOf(error, name);
        return value.is_string() ? QString::fromStdString(value) : QString();
    }
    // Looks for parts of words, so `unsupported_country_region_territory` matches. The code and
    // type are lowercased first because `contains` is case-sensitive.
    bool namesRegion() const {
        const auto named = [](const QString &text) {
            return text.contains("country") || text.contains("region") ||
                text.contains("territory");
        };
        return named(code.toLower()) || named(type.toLower());
    }
    bool isBilling() const {
        static const QStringList codes{"insufficient_quota", "credit_balance_exhausted",
            "organization_spend_limit_exceeded", "project_spend_limit_exceeded",
            "organization_usage_limit_exceeded"};
        return codes.contains(code) || type == "insufficient_quota";
    }
    bool namesAttachment() const {
        // The `\b` limits matches to whole words: "Invalid file" matches, "profile" doesn't.
        static const QRegularExpression attachment(
            "\\b(pdfs?|pages?|files?|images?)\\b", QRegularExpression::CaseInsensitiveOption);
        return param.contains("file_data") || param.contains("image_url") ||
            code.contains("file") || code.contains("image") || attachment.match(message).hasMatch();
    }
    QString code, type, param, message;
};

}  // namespace

AiError openAiHttpError(int status, const Json &error) {
    const Facts facts(error);
    switch (status) {
    case 401: return AiError::auth;
    case 403: return facts.namesRegion() ? AiError::region : AiError::permission;
    case 404: return AiError::modelUnavailable;
    case 429:
        // Exhausted credit arrives with the same status as a rate limit, but waiting doesn't cure
        // it, so it must be ruled out first.
        if (facts.isBilling()) return AiError::billing;
        // retrying doesn't help
        return facts.message.startsWith("Request too large") ? AiError::inputTooLarge
                                                             : AiError::rateLimited;
    case 400:
        // Exact codes come before the search for attachment words. A message about too long a
        // context that mentions "pages" thus remains `inputTooLarge`.
        if (facts.code == "context_length_exceeded") return AiError::inputTooLarge;
        if (facts.code == "model_not_found") return AiError::modelUnavailable;
        return facts.namesAttachment() ? AiError::attachmentRejected : AiError::badRequest;
    case 500:
    case 502:
    case 503:
    case 504: return AiError::unavailable;
    }
    // Also reached by statuses that aren't listed, such as 422, whatever their error object says.
    return AiError::unexpected;
}

AiError openAiStreamError(const Json &error) {
    const Facts facts(error);
    // Comes before the rate limit: an error with the code `rate_limit_exceeded` and the type
    // `insufficient_quota` is reported as `billing`.
    if (facts.isBilling()) return AiError::billing;
    if (facts.namesRegion()) return AiError::region;
    if (facts.code == "context_length_exceeded") return AiError::inputTooLarge;
    if (facts.code == "rate_limit_exceeded" || facts.code == "slow_down" ||
        facts.type == "rate_limit_error")
        return AiError::rateLimited;
    if (facts.code == "server_error" || facts.code == "server_is_overloaded" ||
        facts.type == "server_error")
        return AiError::unavailable;
    if (facts.code == "invalid_api_key" || facts.type == "authentication_error")
        return AiError::auth;
    if (facts.code == "model_not_found") return AiError::modelUnavailable;
    if (facts.code == "content_filter") return AiError::contentFiltered;
    // The wording of the message is the weakest hint, so it's consulted only after all known codes
    // and types.
    return facts.namesAttachment() ? AiError::attachmentRejected : AiError::unexpected;
}
