/*
 * Checks a typed API key in two stages and stores it only once both have passed. `submit` tests
 * the format locally, so a mistyped key never gets as far as the check, and then starts `take`,
 * which tries the key through `checkKey` and writes it to the key storage. A failure at either
 * stage ends up as one number in the published state, while success is told by the `saved` signal
 * alone.
 */
#include "key_form.h"
#include "api_key.h"
#include "key_check.h"
#include "session.h"

KeyForm::KeyForm(Session &session, AiProvider provider, const StoredKey &stored)
    : ViewModel(Ready), session_(session), provider_(provider) {
    endsWithPage_ = true;
    publish({.label = labelOf(provider),
        .vendor = vendorOf(provider),
        .other = labelOf(provider == AiProvider::openai ? AiProvider::claude : AiProvider::openai),
        .guide = wireName(provider) + "-api-key",
        .prefix = keyPrefix(provider),
        .adminPrefix = adminKeyPrefix(provider),
        .model = wireName(smallModel(provider)),
        .stored = stored.masked,
        .keychainSilent = stored.state == StoredKey::Silent});
}

static KeyForm::Error errorOf(ApiKeyFormatIssue issue) {
    switch (issue) {
    case ApiKeyFormatIssue::whitespace: return KeyForm::Whitespace;
    case ApiKeyFormatIssue::tooLong: return KeyForm::TooLong;
    case ApiKeyFormatIssue::adminKey: return KeyForm::AdminKey;
    case ApiKeyFormatIssue::otherProvider: return KeyForm::OtherProvider;
    case ApiKeyFormatIssue::empty:
    case ApiKeyFormatIssue::notAKey: return KeyForm::NotAKey;
    }
}

static KeyForm::Error errorOf(InferFailure failure) {
    switch (failure) {
    case InferFailure::authRejected: return KeyForm::Auth;
    case InferFailure::permissionDenied: return KeyForm::Permission;
    case InferFailure::regionUnsupported: return KeyForm::Region;
    case InferFailure::modelUnavailable: return KeyForm::Model;
    case InferFailure::quotaExhausted: return KeyForm::Quota;
    case InferFailure::rateLimited:
    case InferFailure::overloaded: return KeyForm::Busy;
    case InferFailure::network:
    case InferFailure::timeout: return KeyForm::Network;
    default: return KeyForm::Other;
    }
}

void KeyForm::submit(const QString &typed) {
    if (busy() || typed.isEmpty()) return;
    // Clears the error of the previous attempt, so it doesn't linger while the new key is being
    // checked.
    tell(None);
    const auto parsed = parseApiKey(provider_, typed);
    if (const auto *issue = std::get_if<ApiKeyFormatIssue>(&parsed)) return tell(errorOf(*issue));
    // From here on the parsed key is used, not the typed text. The task is detached, so `submit`
    // returns before the check has finished.
    take(std::get<QString>(parsed)).detach();
}

// Takes the key by value because the coroutine outlives the local variables of `submit`.
Task<> KeyForm::take(QString key) {
    const auto trying = checkKey(session_, provider_, key, ending_.get_token());
    // The result of this wait is dropped. The next line reads what the check itself returned,
    // where a value means that the key was refused.
    co_await failureOf(trying);
    if (const auto refused = co_await trying) co_return tell(errorOf(*refused));
    if (co_await failureOf(session_.service<ByokKeyStorage>().write(provider_, key)))
        co_return tell(Other);
    emit saved();
}
