#pragma once
#include "data/http/api_failure.h"

class Texts;

/// Error messages for account requests, in the current language.
QString loginErrorMessage(const Texts &texts, std::exception_ptr failure);
bool isEmailNotVerified(std::exception_ptr failure);
QString resendVerificationErrorMessage(const Texts &texts, std::exception_ptr failure);
QString passwordResetErrorMessage(const Texts &texts, std::exception_ptr failure);
ApiFailure::Errors signupFieldErrors(std::exception_ptr failure);
QString signupErrorMessage(const Texts &texts, std::exception_ptr failure);
