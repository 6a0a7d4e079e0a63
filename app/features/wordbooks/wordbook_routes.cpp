#include "routes.h"
#include "wordbook_add_words.h"
#include "wordbook_browse.h"
#include "wordbook_detail.h"
#include "wordbook_import.h"
#include "wordbooks_list.h"

RouteTable wordbookRoutes() {
    return {
        {"/wordbooks", "Wordbooks/WordbooksPage", ownModel<WordbooksList>},
        {"/wordbooks/create", "Wordbooks/WordbookCreatePage",
            [](App &app, auto &) -> PageModel {
                return std::make_unique<WordbookForm>(
                    app.session->service<WordbookRepository>(), app.ui);
            }},
        {"/wordbooks/:id", "Wordbooks/WordbookDetailPage",
            [](App &app, auto &at) -> PageModel {
                return std::make_unique<WordbookDetail>(
                    *app.session, at["id"], at.extra.template value<WordbookResponse>());
            }},
        {"/wordbooks/:id/add-words", "Wordbooks/WordbookAddWordsPage",
            [](App &app, auto &at) -> PageModel {
                return std::make_unique<WordbookAddWords>(*app.session, at["id"]);
            }},
        {"/wordbooks/browse", "Wordbooks/WordbookBrowsePage", ownModel<WordbookBrowse>},
        {"/wordbooks/browse/:id", "Wordbooks/WordbookImportPage",
            [](App &app, auto &at) -> PageModel {
                return std::make_unique<WordbookImport>(
                    *app.session, *app.reports, at.extra.template value<WordbookImportArgs>());
            },
            Page::Tab,
            [](const Location &at) {
                return at.extra.canConvert<WordbookImportArgs>() ? QString() : "/wordbooks/browse";
            }},
    };
}
