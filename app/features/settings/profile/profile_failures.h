#pragma once
#include <QString>
#include <exception>
#include <optional>

class Texts;

/// Error messages for account changes, in the current language.
std::optional<QString> changePasswordFieldError(const Texts &texts, std::exception_ptr failure);
QString avatarUploadErrorMessage(const Texts &texts, std::exception_ptr failure);
std::optional<QString> googleLinkFieldError(const Texts &texts, std::exception_ptr failure);
QString googleLinkErrorMessage(const Texts &texts, std::exception_ptr failure);
bool googleLinkShouldCloseSheet(std::exception_ptr failure);
