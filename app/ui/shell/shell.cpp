#include "shell.h"
#include "routing/nav_guards.h"

/// The present tab returns to its first page, unless the page it shows objects.
Task<> Shell::show(int tab) {
    if (tab == router_.tab()) {
        const auto ask = guards_.guardFor(tab);
        if (ask) {
            const bool agreed = co_await ask();
            if (!agreed || tab != router_.tab()) co_return;
        }
    }
    router_.selectTab(tab);
}
