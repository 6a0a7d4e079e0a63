#include "profile_failures.h"
#include "data/http/api_failure.h"
#include "password_texts.h"
#include "settings_texts.h"

std::optional<QString> changePasswordFieldError(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 400, "INVALID_CURRENT_PASSWORD"))
        return texts.password().invalidCurrent();
    return {};
}

QString avatarUploadErrorMessage(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 413)) return texts.settings().profile().avatarTooLarge();
    if (answered(failure, 400)) return texts.settings().profile().avatarUnsupportedType();
    return texts.settings().profile().avatarUploadFailed();
}

std::optional<QString> googleLinkFieldError(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 400, "INVALID_CURRENT_PASSWORD"))
        return texts.settings().profile().passwordIncorrect();
    return {};
}

QString googleLinkErrorMessage(const Texts &texts, std::exception_ptr failure) {
    if (answered(failure, 400, "INVALID_GOOGLE_TOKEN"))
        return texts.settings().profile().googleAuthExpired();
    if (answered(failure, 409, "GOOGLE_ACCOUNT_IN_USE"))
        return texts.settings().profile().googleAccountInUse();
    return texts.settings().profile().googleLinkFailed();
}

bool googleLinkShouldCloseSheet(std::exception_ptr failure) {
    return answered(failure, 400, "INVALID_GOOGLE_TOKEN") ||
        answered(failure, 409, "GOOGLE_ACCOUNT_IN_USE");
}
