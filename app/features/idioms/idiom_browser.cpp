#include "idiom_browser.h"

void IdiomBrowser::ask(IdiomBrowserState next) {
    if (next == state_) return;
    state_ = next;
    reload();
}

Task<IdiomBrowser::Page> IdiomBrowser::fetch(int offset, int wanted) {
    const QString type = wireName(IdiomKind::Value(state_.kind));
    const auto page = co_await idioms_.browse(
        std::max(wanted, 50), offset, nonEmpty(state_.query), nonEmpty(type));
    co_return {page.idioms, page.totalCount};
}
