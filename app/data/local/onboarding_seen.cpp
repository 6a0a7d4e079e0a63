#include "onboarding_seen.h"

// of early versions, which had one flag for all users of a device
constexpr auto keyOfDevice = "quelta_welcome_seen";

OnboardingSeen::OnboardingSeen(Preferences &preferences, const QString &userId)
    : preferences_(preferences),
      key_("quelta_welcome_seen_" + userId),
      seen_(preferences.flag(key_)) {
    if (seen_ || !preferences.flag(keyOfDevice)) return;
    seen_ = true;
    preferences.change({{key_, "true"}, {keyOfDevice, std::nullopt}}).detach();
}

void OnboardingSeen::markSeen() {
    if (!std::exchange(seen_, true)) preferences_.setFlag(key_, true).detach();
}
