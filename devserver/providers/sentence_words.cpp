#include "devserver/providers/sentence_words.h"
#include "app/core/japanese.h"
#include "devserver/providers/tool_results.h"
#include "devserver/routes/copied_readings.h"
#include "devserver/routes/dictionary.h"
#include "devserver/text/morphemes.h"
#include "devserver/text/segments.h"
#include <QRegularExpression>

namespace dev {

/// Everything between blanks that has Japanese letters, and what stands between: only words of
/// another language end it, such as those of the question.
QString japaneseIn(const QString &question) {
    static const QRegularExpression text(
        "(?:(?<!\\S)[\\p{Nd}\\p{Po}]+\\s+)?(?<part>[^\\s\\p{sc:Hangul}]*[\\p{sc:Han}ぁ-ゖァ-ヺー]"
        "[^\\s\\p{sc:Hangul}]*)(?:\\s+(?:[^\\s\\p{sc:Hangul}\\p{Ll}]+\\s+)*(?&part))*"),
        marks("^[\"'“”‘’(]+|[\"'“”‘’),.?!]+$"), quoted("^[「『]([^「」『』]*)[」』]$");
    QStringList found;
    for (const auto &match : text.globalMatch(question))
        found += match.captured().remove(marks).replace(quoted, "\\1");
    return found.join('\n');
}

static bool isKorean(const QString &text) {
    static const QRegularExpression hangul("\\p{sc:Hangul}");
    return text.contains(hangul);
}

static std::vector<Json> entriesFor(
    const Question &question, const std::string &term, const std::string &reading) {
    return entriesOf(question.call->with({{"term", term}, {"reading", reading}}),
        "where e.term = :term and e.reading in (:reading, :term) or e.reading = :term order by "
        "e.term <> :term, e.rowid");
}

/// The first definitions, as many as fit into a word.
static QStringList definitionsOf(const Json &sense, bool korean) {
    static const qsizetype most = 3;
    const Json none = Json::array(), translations = sense.value("koreanDefinitions", none);
    QStringList definitions;
    for (const Json &text :
        korean && !translations.empty() ? translations : sense["englishDefinitions"])
        definitions += QString::fromStdString(text);
    return definitions.first(std::min(definitions.size(), most));
}

static bool has(const Json &sense, const char *part) {
    return std::ranges::count(sense["partsOfSpeech"], Json(part)) > 0;
}

/// The entry that has a word as this part of speech, with what it means then. The main meaning of
/// 中 in 会議中 is another.
static std::pair<Json, QStringList> entryAs(
    const std::vector<Json> &entries, const char *part, bool korean) {
    for (const Json &entry : entries)
        for (const Json &sense : entry["senses"])
            if (has(sense, part) && !has(sense, "prefix"))
                return {entry, definitionsOf(sense, korean)};
    return {};
}

/// The word as the part of speech that it is in the sentence, if others share its spelling and
/// reading.
static SentenceWord wordAs(const Question &question, const Json &word) {
    static const std::map<std::string, const char *> parts{
        {"助数詞", "counter"}, {"接尾", "suffix"}, {"連体詞", "pre-noun adjectival"}};
    SentenceWord said{word["base"], word["reading"]};
    const auto entries = entriesFor(question, said.base, said.reading);
    if (entries.empty() || entries[0]["senses"].empty()) return said;
    const auto part = parts.find(word["pos"]);
    const Json &usual = entries[0]["senses"][0];
    // お休みです wishes nobody a good night
    const bool isSaid = word["pos"] == "名詞" && has(usual, "expression") && !has(usual, "noun");
    if (part == parts.end() && !isSaid) return said;
    const bool korean = inKorean(question);
    auto [entry, definitions] = entryAs(entries, isSaid ? "noun" : part->second, korean);
    if (definitions.isEmpty() && word["pos"] == "助数詞")
        definitions = entryAs(entries, "suffix", korean).second;
    if (definitions.isEmpty() || definitions == definitionsOf(usual, korean)) return said;
    // Korean mostly counts with the same word: 층 is 階 and a floor
    if (korean && word["pos"] == "助数詞" && !isKorean(definitions[0])) return said;
    if (!hasKanji(QString::fromStdString(said.base))) {
        if (entry == entries[0]) return said;
        said.entry = entry["slug"];
    }
    // counters are of different things, the first of which is the usual one
    if (word["pos"] == "助数詞" && !korean) definitions = definitions.mid(0, 1);
    if (said.base == "日" && !korean) definitions.prepend("day (of the month)");
    said.meaning = definitions.join(", ").toStdString();
    return said;
}

/// Only what it counts for an amount that the dictionary lacks, or for which it has a rare word: 分
/// in 十分後, and 足 in 靴下二足, which has no two legs. Nor has it 日間.
static Json withoutNumber(const Question &question, Json word) {
    const std::string base = word["base"], reading = word["reading"];
    const auto entries = entriesFor(question, base, reading);
    const auto isCommon = [](const Json &entry) { return !entry["tags"].empty(); };
    const QString written = QString::fromStdString(base), kana = QString::fromStdString(reading);
    if (entries.empty() && word["pos"] == "助数詞" && written.size() > 1 && written.endsWith("間"))
        word.update({{"base", written.chopped(1).toStdString()},
            {"reading", kana.chopped(2).toStdString()}});
    const bool isClear = written.startsWith("何") || written.endsWith("目");
    if (std::ranges::any_of(entries, isCommon) || (isClear && !entries.empty())) return word;
    if (const Json counter = amountIn(written); !counter.is_null())
        word.update(
            {{"base", counter["base"]}, {"reading", counter["reading"]}, {"pos", "助数詞"}});
    return word;
}

std::vector<SentenceWord> wordsOf(const Question &question, const QString &sentence) {
    std::vector<SentenceWord> words;
    for (const Json &found : wordsOfCopiedText(*question.call, {sentence.toStdString()})) {
        if (!found["isTerm"]) continue;
        const Json word = withoutNumber(question, found);
        const QString base = QString::fromStdString(word["base"]);
        const bool isInKanji = hasKanji(base) && sentence.contains(base[0]);
        SentenceWord said = wordAs(question, word);
        said.isGuess = word["covered"].get<std::string>().empty() && !isInKanji;
        said.base = nfkc(QString::fromStdString(said.base)).toStdString();
        if (std::ranges::find(words, said) == words.end()) words.push_back(said);
    }
    return words;
}

Json foundFor(const SentenceWord &word, const Json &found) {
    if (!found.value("found", false)) return {};
    std::vector<Json> matches = found.value("otherMatches", std::vector<Json>());
    matches.insert(matches.begin(), found);
    const auto isReadSo = [&](const Json &match) {
        return hiragana(QString::fromStdString(textOf(match, "reading"))) == word.reading;
    };
    const QString base = QString::fromStdString(word.base);
    const auto same = std::ranges::find_if(
        matches, [&](const Json &match) { return textOf(match, "term") == word.base; });
    if (same != matches.end() && hiraToKata(base) == base)  // ジム is no 事務
        std::rotate(matches.begin(), same, same + 1);
    // single kanji may sound changed, as ごみ袋
    const bool isOther = base.size() > 1 && hasKanji(base) && !word.reading.empty();
    if (isOther || std::ranges::any_of(matches, isReadSo))
        std::erase_if(matches, std::not_fn(isReadSo));
    if (matches.empty()) return {};
    if (word.meaning.empty()) return matches[0];
    const auto meant = std::ranges::find_if(
        matches, [&](const Json &match) { return textOf(match, "meaning") == word.meaning; });
    // words in kana that mean something else are others
    if (meant == matches.end() && word.entry.empty() && !hasKanji(base)) return {};
    Json match = meant == matches.end() ? matches[0] : *meant;
    match["meaning"] = word.meaning;
    if (!word.entry.empty()) match["term"] = word.base;
    return match;
}

void adaptToReply(const Question &question, Json &found) {
    const bool korean = inKorean(question);
    const std::string meaning = textOf(found, "meaning");
    if (!meaning.empty() && isKorean(QString::fromStdString(meaning)) != korean) {
        const auto entries = entriesFor(question, textOf(found, "term"), textOf(found, "reading"));
        if (!entries.empty() && !entries[0]["senses"].empty())
            found["meaning"] =
                definitionsOf(entries[0]["senses"][0], korean).join(", ").toStdString();
    }
    found["term"] = nfkc(QString::fromStdString(textOf(found, "term"))).toStdString();
    if (found.contains("otherMatches"))
        for (Json &other : found["otherMatches"]) adaptToReply(question, other);
}

}  // namespace dev
