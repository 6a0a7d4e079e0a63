#pragma once
#include "data/http/api_failure.h"

class Texts;

/// What a learner reads when a request about the account failed, in the language of the moment.
QString loginErrorMessage(const Texts &texts, std::exception_ptr failure);
bool isEmailNotVerified(std::exception_ptr failure);
QString resendVerificationErrorMessage(const Texts &texts, std::exception_ptr failure);
QString passwordResetErrorMessage(const Texts &texts, std::exception_ptr failure);
ApiFailure::Errors signupFieldErrors(std::exception_ptr failure);
QString signupErrorMessage(const Texts &texts, std::exception_ptr failure);
std::optional<QString> changePasswordFieldError(const Texts &texts, std::exception_ptr failure);
QString avatarUploadErrorMessage(const Texts &texts, std::exception_ptr failure);
std::optional<QString> googleLinkFieldError(const Texts &texts, std::exception_ptr failure);
QString googleLinkErrorMessage(const Texts &texts, std::exception_ptr failure);
bool googleLinkShouldCloseSheet(std::exception_ptr failure);
