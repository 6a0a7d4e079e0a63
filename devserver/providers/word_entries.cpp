/*
 * Fetches a word's dictionary rows and picks the definitions and part of speech from their senses.
 */
#include "devserver/providers/word_entries.h"
#include "devserver/routes/dictionary_entries.h"

namespace dev {

std::vector<Json> entriesFor(
    const Question &question, const std::string &term, const std::string &reading) {
    // `and` binds before `or`, so a row whose reading is the term matches whatever its spelling.
    // `e.term <> :term` is 0 for the very spelling, which puts it first.
    return entriesOf(question.call->with({{"term", term}, {"reading", reading}}),
        "where e.term = :term and e.reading in (:reading, :term) or e.reading = :term order by "
        "e.term <> :term, e.rowid");
}

QStringList definitionsOf(const Json &sense, bool korean) {
    static const qsizetype most = 3;
    const Json none = Json::array(), translations = sense.value("koreanDefinitions", none);
    QStringList definitions;
    for (const Json &text :
        korean && !translations.empty() ? translations : sense["englishDefinitions"])
        definitions += QString::fromStdString(text);
    // `first` must not be asked for more than there are.
    return definitions.first(std::min(definitions.size(), most));
}

bool isUsedAs(const Json &sense, const Json &part) {
    return std::ranges::count(sense["partsOfSpeech"], part) > 0;
}

}  // namespace dev
