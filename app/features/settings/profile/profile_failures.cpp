#include "profile_failures.h"
#include "data/http/api_failure.h"
#include "password_texts.h"
#include "settings_texts.h"

std::optional<QString> changePasswordFieldError(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 400, "INVALID_CURRENT_PASSWORD"))
        return PasswordTexts(texts).invalidCurrent();
    return {};
}

QString avatarUploadErrorMessage(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 413)) return SettingsTexts(texts).profile().avatarTooLarge();
    if (answered(failure, 400)) return SettingsTexts(texts).profile().avatarUnsupportedType();
    return SettingsTexts(texts).profile().avatarUploadFailed();
}

std::optional<QString> googleLinkFieldError(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 400, "INVALID_CURRENT_PASSWORD"))
        return SettingsTexts(texts).profile().passwordIncorrect();
    return {};
}

QString googleLinkErrorMessage(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 400, "INVALID_GOOGLE_TOKEN"))
        return SettingsTexts(texts).profile().googleAuthExpired();
    if (answered(failure, 409, "GOOGLE_ACCOUNT_IN_USE"))
        return SettingsTexts(texts).profile().googleAccountInUse();
    return SettingsTexts(texts).profile().googleLinkFailed();
}

bool googleLinkShouldCloseSheet(std::exception_ptr failure) {
    return answered(failure, 400, "INVALID_GOOGLE_TOKEN") ||
        answered(failure, 409, "GOOGLE_ACCOUNT_IN_USE");
}
