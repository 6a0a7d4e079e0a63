#include "failure_texts.h"
#include "auth_texts.h"
#include "common_texts.h"

/// The message for this failure, or that the server can't be reached.
static QString orOffline(const Texts &texts, std::exception_ptr failure, const QString &failed) {
    return unanswered(failure) || isFromPortal(failure) ? CommonTexts(texts).offline() : failed;
}

QString loginErrorMessage(const Texts &texts, std::exception_ptr failure) {
    return answered(failure, 401) ? AuthTexts(texts).loginInvalid()
                                  : orOffline(texts, failure, AuthTexts(texts).loginFailed());
}

bool isEmailNotVerified(std::exception_ptr failure) {
    return answered(failure, 403, "EMAIL_NOT_VERIFIED");
}

QString resendVerificationErrorMessage(const Texts &texts, std::exception_ptr failure) {
    return answered(failure, 429)
        ? AuthTexts(texts).verifyResendRateLimited()
        : orOffline(texts, failure, AuthTexts(texts).verifyResendFailed());
}

QString passwordResetErrorMessage(const Texts &texts, std::exception_ptr failure) {
    return answered(failure, 429)
        ? AuthTexts(texts).passwordResetRateLimited()
        : orOffline(texts, failure, AuthTexts(texts).passwordResetFailed());
}

ApiFailure::Errors signupFieldErrors(std::exception_ptr failure) {
    const auto answer = apiFailureOf(failure);
    return answer && answer->statusCode == 400 ? answer->errors : ApiFailure::Errors();
}

QString signupErrorMessage(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 409)) return AuthTexts(texts).emailTaken();
    if (const auto errors = signupFieldErrors(failure); !errors.empty())
        return errors.front().second;
    const auto answer = apiFailureOf(failure);
    return answer && answer->statusCode == 400 && answer->detail
        ? *answer->detail
        : orOffline(texts, failure, AuthTexts(texts).signupFailed());
}
