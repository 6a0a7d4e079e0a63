#pragma once
#include "data/http/api_failure.h"

class Texts;

/// What a learner reads when a request about the account failed, in the language of the moment.
QString loginErrorMessage(Texts &texts, std::exception_ptr failure);
bool isEmailNotVerified(std::exception_ptr failure);
QString resendVerificationErrorMessage(Texts &texts, std::exception_ptr failure);
QString passwordResetErrorMessage(Texts &texts, std::exception_ptr failure);
ApiFailure::Errors signupFieldErrors(std::exception_ptr failure);
QString signupErrorMessage(Texts &texts, std::exception_ptr failure);
std::optional<QString> changePasswordFieldError(Texts &texts, std::exception_ptr failure);
QString avatarUploadErrorMessage(Texts &texts, std::exception_ptr failure);
std::optional<QString> googleLinkFieldError(Texts &texts, std::exception_ptr failure);
QString googleLinkErrorMessage(Texts &texts, std::exception_ptr failure);
bool googleLinkShouldCloseSheet(std::exception_ptr failure);
QString appleLinkErrorMessage(Texts &texts, std::exception_ptr failure);
bool appleLinkShouldCloseSheet(std::exception_ptr failure);
