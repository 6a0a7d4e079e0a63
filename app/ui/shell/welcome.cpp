#include "welcome.h"
#include "core/router.h"
#include "data/local/onboarding_seen.h"

Task<> Welcome::goOn() {
    co_await seen_.markSeen();
    router_.go("/words");
}
