/*
 * Lists the pages below /settings/basics, each with its path, its QML page and, where needed, a
 * function that makes its model and a guard for a path parameter. The guards come from only() and
 * redirect to a parent page when the parameter can't be parsed. The model functions parse the same
 * parameter again and dereference the result without a check, so a route that does this needs its
 * guard.
 */
#include "domain/basics/grammar_texts.h"
#include "grammar_foundation.h"
#include "grammar_level.h"
#include "grammar_levels.h"
#include "grammar_point.h"
#include "kana_chart.h"
#include "kana_drill.h"
#include "routes.h"

/// Redirects to a parent page if a parameter has no valid value.
template <class Named>
static std::function<QString(const Location &)> only(
    std::optional<Named> (*read)(const QString &), const char *part, const char *otherwise) {
    // An empty result means no redirect. The lambda copies only the pointers, so both texts must
    // live as long as the routes, as string literals do.
    return [=](const Location &at) { return read(at[part]) ? QString() : otherwise; };
}

static PageModel kanaQuiz(App &, const Location &at) {
    const auto scope = *kanaQuizScopeFromParam(at["scope"]);
    // Every scope other than the first two gets the katakana title, so a new scope needs its own
    // case.
    const char *name = scope == KanaQuizScope::confusables ? "quizConfusables"
        : scope == KanaQuizScope::hiragana                 ? "quizHiragana"
                                                           : "quizKatakana";
    // The drill calls this again for each retry, long after this function has returned, so the
    // scope is captured by value.
    return std::make_unique<KanaDrill>(
        name, [scope](QRandomGenerator &random) { return buildKanaQuiz(scope, random); });
}

RouteTable basicsRoutes() {
    const QString home = "/settings/basics", grammar = home + "/grammar";
    return {
        {home, "Basics/BasicsHubPage", {}, Page::Above},
        {home + "/kana/:script", "Basics/KanaChartPage",
            [](App &, auto &at) -> PageModel {
                return std::make_unique<KanaChart>(*kanaScriptFromParam(at["script"]));
            },
            Page::Above, only(kanaScriptFromParam, "script", "/settings/basics")},
        {home + "/quiz/:scope", "Basics/KanaQuizPage", kanaQuiz, Page::Above,
            only(kanaQuizScopeFromParam, "scope", "/settings/basics")},
        {home + "/romaji", "Basics/RomajiTipsPage", {}, Page::Above},
        {home + "/romaji-quiz", "Basics/RomajiQuizPage",
            [](App &, auto &) -> PageModel {
                return std::make_unique<KanaDrill>("quizRomajiInput", buildRomajiInputQuiz);
            },
            Page::Above},
        {grammar, "Basics/GrammarPage", ownModel<GrammarLevels>, Page::Above},
        {grammar + "/foundation", "Basics/GrammarFoundationPage",
            [](App &, auto &) -> PageModel { return std::make_unique<GrammarFoundation>(); },
            Page::Above},
        {grammar + "/:level", "Basics/GrammarLevelPage",
            [](App &app, auto &at) -> PageModel {
                return std::make_unique<GrammarLevel>(
                    app.session->api, app.texts, *jlptLevelFromParam(at["level"]));
            },
            Page::Above, only(jlptLevelFromParam, "level", "/settings/basics/grammar")},
        {grammar + "/:level/:id", "Basics/GrammarPointPage",
            [](App &app, auto &at) -> PageModel {
                // Only the level is checked by the guard. The ID goes to the model as it is, and
                // the level isn't passed on.
                return std::make_unique<GrammarPoint>(app.session->api, app.texts, at["id"]);
            },
            Page::Above, only(jlptLevelFromParam, "level", "/settings/basics/grammar")},
    };
}
