#include "devserver/providers/entry_in_text.h"
#include "devserver/routes/dictionary.h"
#include "devserver/text/korean.h"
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
static Json soughtFor(
    const Question &question, const DictionaryResult &entry, const QString &written) {
    if (!hasKanji(ownTerm(entry))) return written.toStdString();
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

/// The senses that a word can have here: those as this part of speech, or else as that of the
/// first.
static QList<DictionarySense> sensesAs(const DictionaryResult &entry, const QString &pos) {
    const bool isTold = hasPartOfSpeech(entry, pos);
    QList<DictionarySense> senses = entry.senses;
    senses.removeIf([&](const DictionarySense &sense) {
        if (isTold) return !hasPartOfSpeech({.senses = {sense}}, pos);
        return std::ranges::none_of(sense.partsOfSpeech,
            [&](const QString &part) { return entry.senses[0].partsOfSpeech.contains(part); });
    });
    return senses;
}

/// Nobody has chosen the everyday meanings of a word that isn't taught, so there is one of its next
/// sense, too: 鉄棒 is an iron rod or a horizontal bar. Words of sounds mean a different thing in
/// each sense: ガラガラ is empty or hoarse.
static QString meaningOf(
    const DictionaryResult &entry, const QString &pos, const QString &language) {
    static const qsizetype mostSounds = 4;
    const QString usual = preferredMeaning(entry, language);
    const bool isTranslated = language == "ko" && hasHangul(usual);
    if (isTaught(entry) || isTranslated) return usual;
    const QList<DictionarySense> senses = sensesAs(entry, pos);
    if (senses.size() < 2) return usual;
    const bool isSound = !hasKanji(ownTerm(entry));
    QStringList meanings = senses[0].englishDefinitions.mid(0, isSound ? 1 : 2);
    for (const DictionarySense &sense : senses.mid(1, isSound ? mostSounds - 1 : 1))
        if (const QString next = sense.englishDefinitions.value(0); !meanings.contains(next))
            meanings += next;
    while (limitIfExceeded(meanings.join(", "), 100)) meanings.removeLast();
    return meanings.join(", ");
}

std::string partOfSpeechIn(const QString &sentence, const Json &word) {
    static const QRegularExpression calling("^(ね[ぇえ]?)?[、。！!」』]"),
        doing("^(し(?!か)|す[るれ]|さ[せれ])"),
        being("^(だ|です|な|の|で|じゃ|\\W|$)", QRegularExpression::UseUnicodePropertiesOption);
    const QString base = QString::fromStdString(word["base"]), half = base.first(base.size() / 2);
    const std::string part = word["pos"];
    const qsizetype start = word["start"], end = word["end"];
    const QString rest = sentence.sliced(end);
    if (half.repeated(2) == base && rest.startsWith("を")) return "サ変動詞";  // はいはいをする
    if (part == "動詞") return typeOfVerb(base, sentence.sliced(start, end - start)).toStdString();
    if (part != "名詞" && part != "副詞") return part;
    const bool isCall = (!start || sentence[start - 1].isPunct()) && rest.contains(calling);
    if (isCall) return "感動詞";  // お疲れ、また明日
    if (rest.contains(doing)) return "サ変動詞";
    return isKana(base) && half.repeated(2) == base && rest.contains(being) ? "形容動詞" : part;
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
    // いらない finds the more common いる by its spelling, but is from 要る, and 消しゴムのかす
    // 貸す
    const auto isPart = [&](const DictionaryResult &entry) {
        const bool isVerb =
            hasPartOfSpeech(entry, "五段動詞") || hasPartOfSpeech(entry, "一段動詞");
        return term.pos == "名詞" ? !isVerb : hasPartOfSpeech(entry, term.pos);
    };
    const bool isOther = isPart(entry) && !isPart(entries[0]) && !hasKanji(term.base);
    const QString language = inKorean(question) ? "ko" : "en";
    return {{"id", entry.id->toStdString()}, {"term", entryTerm(entry).toStdString()},
        {"reading", entry.japanese[0].reading.toStdString()},
        {"meaning", meaningOf(entry, term.pos, language).toStdString()},
        {"usual", preferredMeaning(*usual, language).toStdString()},
        {"sought",
            isOther ? Json(ownTerm(entry).toStdString()) : soughtFor(question, entry, term.base)}};
}

}  // namespace dev
