#include "devserver/providers/looked_up_words.h"
#include "app/core/japanese.h"
#include "devserver/providers/tool_results.h"
#include "devserver/providers/word_entries.h"
#include "devserver/routes/dictionary_entries.h"
#include "devserver/text/korean.h"
#include "devserver/text/morphemes.h"
#include "devserver/text/segments.h"

namespace dev {

static bool isReadSo(const SentenceWord &word, const Json &match) {
    const auto kana = [](const std::string &text) {
        return hiragana(QString::fromStdString(text));
    };
    return word.reading.empty() || kana(textOf(match, "reading")) == kana(word.reading);
}

/// Whether people mean this word by its kana, if it is an entry, rather than one that sounds alike.
static bool isUsualInKana(const Question &question, const SentenceWord &word) {
    return question.call->with({{"kana", word.reading}, {"entry", word.entry}}).has(R"(
        select 1 from dictionary.entries where id = :entry and lexeme = (
            select lexeme from dictionary.entries where reading = :kana and (inKana or term = reading) order by rowid limit 1))");
}

static const std::string &usualMeaning(const SentenceWord &word) {
    return word.usual.empty() ? word.meaning : word.usual;
}

/// Whether both are spellings of one word, such as 弁当 and the learner's お弁当. Words that only
/// sound alike aren't: あり may be 有り or 蟻, and はは 母 or "aha!".
static bool isSame(const Question &question, const SentenceWord &word, const Json &match) {
    const auto wide = [](const std::string &text) {
        return inFullWidth(QString::fromStdString(text)).toStdString();
    };
    const auto isInKanji = [](const std::string &text) {
        return hasKanji(QString::fromStdString(text));
    };
    const std::string term = textOf(match, "term"), reading = textOf(match, "reading");
    if (term == word.base && isInKanji(term) && isReadSo(word, match)) return true;
    if ("お" + term == word.base && "お" + reading == word.reading) return true;
    if (!isInKanji(word.base) && !isReadSo(word, match)) return false;
    const Call asked = question.call->with({{"entry", word.entry}, {"term", wide(word.base)},
        {"reading", word.reading}, {"otherTerm", wide(term)}, {"otherReading", reading}});
    if (!asked.has(R"(
        select 1 from dictionary.entries word join dictionary.entries other using (lexeme)
        where iif(:entry = '', :term in (word.term, word.reading) and :reading in (word.reading, ''), word.id = :entry)
              and :otherTerm in (other.term, other.reading) and other.reading = :otherReading)"))
        return false;
    const std::string &usual = usualMeaning(word);
    const bool isCertain = isInKanji(term) && (isInKanji(word.base) || !word.entry.empty());
    return isCertain || usual.empty() || textOf(match, "meaning") == usual ||
        isUsualInKana(question, word);
}

static void adaptToReply(const Question &question, Json &found) {
    const bool korean = inKorean(question);
    const std::string meaning = textOf(found, "meaning");
    if (!meaning.empty() && hasHangul(QString::fromStdString(meaning)) != korean) {
        const auto entries = entriesFor(question, textOf(found, "term"), textOf(found, "reading"));
        if (!entries.empty() && !entries[0]["senses"].empty())
            found["meaning"] =
                definitionsOf(entries[0]["senses"][0], korean).join(", ").toStdString();
    }
    found["term"] = nfkc(QString::fromStdString(textOf(found, "term"))).toStdString();
    if (found.contains("otherMatches"))
        for (Json &other : found["otherMatches"]) adaptToReply(question, other);
}

ModelReply lookUp(const Json &terms) {
    return callTool("lookup_word", {{"terms", terms}, {"includeKanjiReadings", nullptr}});
}

std::vector<Json> lookedUp(const Question &question, size_t count) {
    auto found = listFrom(question, "lookup_word", "results")
                     .value_or(Json::array())
                     .get<std::vector<Json>>();
    if (found.size() < count) return {};
    for (Json &each : found) adaptToReply(question, each);
    return found;
}

Json foundFor(const Question &question, const SentenceWord &word, const Json &found) {
    const Json known = word.entry.empty()
        ? Json()
        : Json{{"term", word.base}, {"reading", word.reading}, {"meaning", word.meaning}};
    if (!found.value("found", false)) return known;
    std::vector<Json> matches = found.value("otherMatches", std::vector<Json>());
    matches.insert(matches.begin(), found);
    std::erase_if(matches, [&](const Json &match) { return !isSame(question, word, match); });
    if (matches.empty()) return known;
    // ソウル is Seoul or soul, and 上手 じょうず or うわて
    const std::string &usual = usualMeaning(word);
    Json match = std::ranges::max(matches, {}, [&](const Json &match) {
        return std::pair(isReadSo(word, match), textOf(match, "meaning") == usual);
    });
    if (!word.meaning.empty() && word.meaning != word.usual) match["meaning"] = word.meaning;
    if (word.usual.empty() && !word.sought.empty()) match["term"] = word.base;
    return match;
}

static Json toldOf(const Question &question, const Json &entry) {
    const QStringList meanings = definitionsOf(entry["senses"][0], inKorean(question));
    return {{"term", entry["slug"]}, {"reading", entry["japanese"][0]["reading"]},
        {"meaning", meanings.join(", ").toStdString()}};
}

std::vector<Json> everydayWords(const Question &question, const std::string &kana) {
    std::vector<Json> words;
    for (const Json &entry : entriesOf(question.call->with({{"kana", kana}}), R"(
             where e.rowid in (select min(rowid) from dictionary.entries
                               where reading = :kana and term <> reading and not inKana and (taught is not null or jlptLevel = 5 and common) group by lexeme)
             order by e.rowid limit 4)"))
        words.push_back(toldOf(question, entry));
    return words;
}

std::vector<Json> soundingLike(const Question &question, const Json &word) {
    const auto entries = entriesFor(question, textOf(word, "term"), textOf(word, "reading"));
    if (entries.empty() || entries[0]["senses"].empty()) return {};
    const Json &kinds = entries[0]["senses"][0]["partsOfSpeech"];
    std::vector<Json> others;
    for (const Json &other : entriesOf(
             question.call->with({{"entry", entries[0]["id"]}, {"reading", word["reading"]}}), R"(
                 where e.reading = :reading and e.taught is not null and
                       e.lexeme <> (select lexeme from dictionary.entries where id = :entry) order by e.rowid)")) {
        const auto isShared = [&](const Json &kind) { return isUsedAs(other["senses"][0], kind); };
        if (std::ranges::any_of(kinds, isShared)) others.push_back(toldOf(question, other));
    }
    return others;
}

}  // namespace dev
