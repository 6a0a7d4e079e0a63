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
