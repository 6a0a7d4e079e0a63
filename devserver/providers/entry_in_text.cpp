#include "devserver/providers/entry_in_text.h"
#include "devserver/routes/dictionary.h"
#include "devserver/text/morphemes.h"
#include "domain/scan/entry_texts.h"
#include "domain/scan/matching_entries.h"
#include <QRegularExpression>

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
                                 or e.reading not in (:kana, e.term) and other.reading = :kana) order by other.rowid limit 1)");
    return other.is_null() ? term : other["term"];
}

/// The definitions that fit into a word. A word of sounds has one for each sense that fits:
/// ガラガラ is empty or hoarse.
static QString meaningOf(DictionaryResult entry, const QString &pos, const QString &language) {
    static const qsizetype most = 4;
    QStringList senses;
    for (const DictionarySense &sense : entry.senses)
        if (hasPartOfSpeech({.senses = {sense}}, pos)) senses += sense.englishDefinitions.mid(0, 1);
    const bool isSound = !isTaught(entry) && !hasKanji(ownTerm(entry));
    if (!isSound || senses.size() < 2) return preferredMeaning(entry, language);
    senses = senses.mid(0, most);
    while (limitIfExceeded(senses.join(", "), 100)) senses.removeLast();
    const auto korean = entry.senses[0].koreanDefinitions.value_or(QStringList());
    return language == "ko" && !korean.isEmpty() ? preferredMeaning(entry, language)
                                                 : senses.join(", ");
}

std::string partOfSpeechIn(const QString &sentence, const Json &word) {
    static const QRegularExpression doing("^(し(?!か)|す[るれ]|さ[せれ])"),
        being("^(だ|です|な|の|で|じゃ|\\W|$)", QRegularExpression::UseUnicodePropertiesOption);
    const QString base = QString::fromStdString(word["base"]), half = base.first(base.size() / 2);
    const std::string part = word["pos"];
    const qsizetype start = word["start"], end = word["end"];
    const QString rest = sentence.sliced(end);
    if (part == "動詞") return typeOfVerb(base, sentence.sliced(start, end - start)).toStdString();
    if (!isKana(base) || (part != "名詞" && part != "副詞")) return part;
    if (rest.contains(doing)) return "サ変動詞";
    return half.repeated(2) == base && rest.contains(being) ? "形容動詞" : part;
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
    // いらない finds the more common いる by its spelling, but is from 要る
    const bool isOther = hasPartOfSpeech(entry, term.pos) && !hasPartOfSpeech(entries[0], term.pos);
    const QString language = inKorean(question) ? "ko" : "en";
    return {{"term", entryTerm(entry).toStdString()},
        {"reading", entry.japanese[0].reading.toStdString()},
        {"meaning", meaningOf(entry, term.pos, language).toStdString()},
        {"usual", preferredMeaning(*usual, language).toStdString()},
        {"sought", isOther ? Json(ownTerm(entry).toStdString()) : soughtFor(question, entry)}};
}

}  // namespace dev
