/*
 * Maps the paths under /words to their pages and to the functions that supply the page models.
 */
#include "routes.h"
#include "share_inbox.h"
#include "word_detail.h"
#include "words_list.h"

RouteTable wordRoutes() {
    return {
        {"/words", "Words/WordsPage", keptModel<WordsList>},
        {"/words/share", "Words/ShareInboxPage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<ShareInbox>(*app.platform.host, app.ui);
            }},
        {"/words/:id", "Words/WordDetailPage",
            [](App &app, auto &at) -> PageModel {
                // Null if the page was opened without a list; neighbours then come from the
                // session's own WordsList.
                auto *list = at.extra.template value<WordListViewModel *>();
                return std::make_unique<WordDetail>(
                    *app.session, at["id"], list ? *list : app.session->service<WordsList>());
            }},
    };
}
