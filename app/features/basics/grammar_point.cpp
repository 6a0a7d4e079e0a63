/*
 * Loads a grammar point once and keeps the response, from which worded() builds the shown state
 * after loading and after each change of language, without another request.
 */
#include "grammar_point.h"
#include "domain/basics/grammar_texts.h"
#include "l10n/texts.h"

GrammarPoint::GrammarPoint(QueltaApiClient &api, const Texts &texts, QString id)
    : grammar_(api), texts_(texts), id_(std::move(id)) {
    connect(&texts, &Texts::changed, this,
        [this] { change([&](GrammarPointState &state) { state = worded(); }); });
}

Task<> GrammarPoint::load(Run) {
    // Must be stored before publishing, since worded() reads it from there.
    point_ = co_await grammar_.get(id_);
    publish(worded());
}

GrammarPointState GrammarPoint::worded() const {
    const AppLocale language = texts_.currentLocale();
    GrammarPointState state{.title = grammarDisplayTitle(point_.title, point_.titleKo, language),
        .shortExplanation =
            grammarLocalized(point_.shortExplanation, point_.shortExplanationKo, language),
        .formation = grammarLocalized(point_.formation, point_.formationKo, language),
        .longExplanation =
            grammarLocalized(point_.longExplanation, point_.longExplanationKo, language)};
    // The reading is derived from the romaji, and the Japanese sentence is the same in each
    // language.
    for (const auto &example : point_.examples)
        state.examples.append({.sentence = example.jp,
            .reading = grammarHiraganaReading(example.romaji),
            .translation = grammarLocalized(example.en, example.ko, language)});
    return state;
}
