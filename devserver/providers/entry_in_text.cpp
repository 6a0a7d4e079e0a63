#include "devserver/providers/entry_in_text.h"
#include "devserver/routes/dictionary.h"
#include "domain/scan/entry_texts.h"
#include "domain/scan/matching_entries.h"

namespace dev {

static QString stringOf(const Json &text) { return QString::fromStdString(text); }

static QStringList listOf(const Json &texts) {
    QStringList list;
    for (const Json &text : texts) list += stringOf(text);
    return list;
}

/// As the application receives it.
static DictionaryResult received(const Json &entry) {
    DictionaryResult result;
    result.id = stringOf(entry["id"]);
    for (const Json &form : entry["japanese"])
        result.japanese += {.reading = stringOf(form["reading"]),
            .word = form["word"].is_null() ? std::nullopt : std::optional(stringOf(form["word"]))};
    result.jlpt = listOf(entry["jlpt"]);
    for (const Json &sense : entry["senses"])
        result.senses += {.englishDefinitions = listOf(sense["englishDefinitions"]),
            .koreanDefinitions = listOf(sense.value("koreanDefinitions", Json::array())),
            .partsOfSpeech = listOf(sense["partsOfSpeech"])};
    result.source = stringOf(entry["source"]);
    result.tags = listOf(entry["tags"]);
    return result;
}

/// What to look up to find this word, if its own spelling finds others: お金 for 金, さけ for サケ.
static Json soughtFor(const Question &question, const DictionaryResult &entry) {
    const Json term = entryTerm(entry).toStdString(),
               kana = kataToHira(entry.japanese[0].reading).toStdString();
    const Json other =
        question.call->with({{"entry", entry.id->toStdString()}, {"term", term}, {"kana", kana}})
            .row(R"(
        select iif(other.inKana, other.reading, other.term) as term from dictionary.entries e join dictionary.entries other using (lexeme)
        where e.id = :entry and (other.term = other.taught and substr(other.term, 2) = :term
                                 or e.reading <> :kana and other.reading = :kana) order by other.rowid limit 1)");
    return other.is_null() ? term : other["term"];
}

Json entryInText(const Question &question, const Json &word, bool isReadingGiven) {
    const SegmentedTerm term{.base = nfkc(stringOf(word["base"])),
        .pos = stringOf(word["pos"]),
        .reading = stringOf(word["reading"]),
        .isReadingGiven = isReadingGiven || word["pos"] == "連体詞"};
    QList<DictionaryResult> entries;
    for (const Json &entry : entriesInText(*question.call, word["base"]))
        entries += received(entry);
    const auto meant = matchingEntries(term, entries);
    if (meant.isEmpty()) return {};
    const DictionaryResult &entry = meant[0];
    const auto usual = std::ranges::find(entries, entry.id, &DictionaryResult::id);
    const QString language = inKorean(question) ? "ko" : "en";
    return {{"term", entryTerm(entry).toStdString()},
        {"reading", entry.japanese[0].reading.toStdString()},
        {"meaning", preferredMeaning(entry, language).toStdString()},
        {"usual", preferredMeaning(*usual, language).toStdString()},
        {"sought", soughtFor(question, entry)}};
}

}  // namespace dev
