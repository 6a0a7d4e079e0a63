#include "profile_repository.h"

Task<ProfileResponse> ProfileRepository::get() {
    const auto profile = co_await api_.profileController().getV1Profile();
    known_ = profile;
    co_return profile;
}

Task<ProfileResponse> ProfileRepository::update(UpdateProfileRequest changes) {
    known_.reset();  // the update may succeed even if its response is lost
    const auto profile = co_await retryUnanswered(
        *this, [=, this] { return api_.profileController().update(changes); },
        newest_.begin("profile"));
    known_ = profile;
    emit changed(profile);
    co_return profile;
}

Task<AuthUserResponse> ProfileRepository::uploadAvatar(QByteArray jpeg) {
    return retryUnanswered(*this, [=, this] {
        return api_.avatarController().upload(
            {.fileName = "avatar.jpg", .contentType = "image/jpeg", .content = jpeg});
    });
}

Task<std::optional<int>> ProfileRepository::jlptLevel() {
    if (known_) co_return known_->jlptLevel;
    try {
        const auto profile = co_await get();
        co_return profile.jlptLevel;
    } catch (const std::exception &) {
        co_return std::nullopt;  // not cached, so the next call tries again
    }
}
