#include "welcome.h"
#include "core/router.h"
#include "data/local/onboarding_seen.h"

Welcome::Welcome(OnboardingSeen &seen, Router &router, WordRepository &words) : seen_(seen), router_(router), words_(words) { lookForWords().start(); }

Task<> Welcome::lookForWords() {
    try {
        if ((co_await words_.list(WordListScope::all, WordSort::newest, 1)).totalCount > 0) co_return finish();
    } catch (const std::exception &) {
        // A greeting does no harm.
    }
    greets_ = true;
    emit changed();
}

void Welcome::finish() {
    seen_.markSeen();
    router_.go("/words");
}
