#include "profile_level.h"
#include "data/api/account_api.h"

void ProfileLevel::forget() {
    known_.reset();
    profiles_.start();
}

Task<std::optional<int>> ProfileLevel::read() {
    if (known_) co_return *known_;
    const Run asked = profiles_.running();
    try {
        const ProfileResponse profile = co_await api_.profileController().getV1Profile();
        if (!asked.overtaken()) known_ = profile.jlptLevel;
        co_return profile.jlptLevel;
    } catch (const std::exception &) {
        co_return std::nullopt;  // asked again next time
    }
}
