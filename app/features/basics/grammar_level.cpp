/*
 * Fetches the grammar points of a level page by page and words them for the current language in a
 * separate step, so that a change of language calls arrange() instead of reloading.
 */
#include "grammar_level.h"
#include "domain/basics/grammar_texts.h"
#include "l10n/texts.h"

GrammarLevel::GrammarLevel(QueltaApiClient &api, const Texts &texts, int level)
    : state_{level, {}}, grammar_(api), texts_(texts) {
    connect(&texts, &Texts::changed, this, &GrammarLevel::arrange);
}

void GrammarLevel::search(const QString &text) {
    // Compares the trimmed text, so blanks typed around the same query cause no request.
    if (text.trimmed() == state_.query) return;
    state_.query = text.trimmed();
    reload();
}

Task<GrammarLevel::Page> GrammarLevel::fetch(int offset, int) {
    const auto page = co_await grammar_.browse(state_.level, offset, nonEmpty(state_.query));
    co_return {page.items, page.totalCount};
}

QList<GrammarListItemResponse> GrammarLevel::visible(
    const QList<GrammarListItemResponse> &loaded) const {
    // Works on a copy, since the loaded points must keep their texts for the next change of
    // language.
    QList<GrammarListItemResponse> points = loaded;
    for (auto &point : points) {
        point.title = grammarDisplayTitle(point.title, point.titleKo, texts_.currentLocale());
        point.shortExplanation = grammarLocalized(
            point.shortExplanation, point.shortExplanationKo, texts_.currentLocale());
    }
    return points;
}
