#include "welcome.h"
#include "core/router.h"
#include "data/local/onboarding_seen.h"

void Welcome::finish() {
    seen_.markSeen();
    router_.go("/words");
}
