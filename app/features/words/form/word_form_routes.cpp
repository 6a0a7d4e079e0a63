#include "domain/scan/term_filter.h"
#include "routes.h"
#include "word_create.h"

RouteTable wordFormRoutes() {
    return {
        {"/words/create", "Words/Form/WordCreatePage",
            [](App &app, const Location &at) -> PageModel {
                const QString term = at.query.queryItemValue("q", QUrl::FullyDecoded);
                return std::make_unique<WordCreate>(*app.session, app.speechInput,
                    isLookupSafeTerm(term) ? term : QString(), at.extra.toStringList());
            }},
    };
}
