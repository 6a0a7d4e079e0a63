#include "devserver/providers/sentence_words.h"
#include "app/core/japanese.h"
#include "devserver/providers/entry_in_text.h"
#include "devserver/providers/tool_results.h"
#include "devserver/routes/copied_readings.h"
#include "devserver/routes/dictionary_entries.h"
#include "devserver/text/korean.h"
#include "devserver/text/morphemes.h"
#include "devserver/text/numbers.h"
#include "devserver/text/segments.h"
#include <QRegularExpression>

namespace dev {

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

static bool has(const Json &sense, const Json &part) {
    return std::ranges::count(sense["partsOfSpeech"], part) > 0;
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

/// A counter, suffix or 連体詞, if its spelling and reading usually mean another word.
static std::optional<SentenceWord> wordBeside(const Question &question, const Json &word) {
    static const std::map<std::string, const char *> parts{
        {"助数詞", "counter"}, {"接尾", "suffix"}, {"連体詞", "pre-noun adjectival"}};
    const auto part = parts.find(word["pos"]);
    SentenceWord said{word["base"], word["reading"]};
    const auto entries = entriesFor(question, said.base, said.reading);
    if (part == parts.end() || entries.empty() || entries[0]["senses"].empty()) return {};
    const bool korean = inKorean(question), isCounter = word["pos"] == "助数詞";
    auto [entry, definitions] = entryAs(entries, part->second, korean);
    const QStringList usual = definitionsOf(entries[0]["senses"][0], korean);
    if (definitions.isEmpty() && isCounter) definitions = usual.filter("counter for");
    if (definitions.isEmpty() && isCounter) definitions = entryAs(entries, "suffix", korean).second;
    if (definitions.isEmpty() || definitions == usual) return {};
    // Korean mostly counts with the same word: 층 is 階 and a floor
    if (korean && isCounter && !hasHangul(definitions[0])) return {};
    if (!hasKanji(QString::fromStdString(said.base))) {
        if (entry == entries[0]) return {};
        said.sought = entry["slug"];
        said.entry = entry["id"];
    }
    // counters are of different things, the first of which is the usual one
    if (isCounter && !korean) definitions = definitions.mid(0, 1);
    if (said.base == "日" && !korean) definitions.prepend("day (of the month)");
    said.meaning = definitions.join(", ").toStdString();
    return said;
}

static QString withoutVoicing(const std::string &kana) {
    static const QRegularExpression marks("\\p{M}");
    return QString::fromStdString(hiragana(QString::fromStdString(kana)))
        .normalized(QString::NormalizationForm_D)
        .remove(marks);
}

/// The word as the sentence has it. None if the dictionary only has others.
static std::optional<SentenceWord> wordAs(
    const Question &question, const Json &word, bool isReadingGiven) {
    if (const auto beside = wordBeside(question, word)) return beside;
    if (const Json entry = entryInText(question, word, isReadingGiven); !entry.is_null()) {
        const std::string reading = entry["reading"],
                          said = hiragana(QString::fromStdString(word["reading"]));
        if (word["pos"] == "助数詞" && withoutVoicing(reading) != withoutVoicing(said))
            return {};  // 限 in 二限 isn't きり
        const bool isReadSo = hiragana(QString::fromStdString(reading)) == said;
        return SentenceWord{entry["term"], reading, entry[isReadSo ? "meaning" : "usual"],
            entry["usual"], entry["sought"], entry["id"]};
    }
    const QString base = QString::fromStdString(word["base"]),
                  reading = QString::fromStdString(word["reading"]);
    if (base.size() < 2 || !QStringView(u"おご").contains(base[0]) || !isKanji(base[1])) return {};
    Json plain = word;  // 客 in お客さん
    plain.update(
        {{"base", base.sliced(1).toStdString()}, {"reading", reading.sliced(1).toStdString()}});
    return wordAs(question, plain, isReadingGiven);
}

/// Where a word in <> means something else than usual, and what.
static constexpr auto meaningsBeside = R"(
(今|いま|午[前後]|ごぜん|ごご|すぐ|ちょうど)[はも、\s]*<(一時|いちじ)> = one o'clock = 한 시
<(一時|いちじ)>\s*(に|から|まで|半|はん|ごろ|頃|過ぎ|すぎ|前|まえ|です|だ[。！よね]*$) = one o'clock = 한 시
<(一時|いちじ)>\s*[一二三四五十\p{Nd}]+分 = one o'clock = 한 시
(水|茶|湯|酒|汁|[ご御]飯|牛乳|コーヒー|ビール|ジュース|ワイン|スープ|ラーメン)を?<一杯> = a cup, a glass = 한 잔, 한 그릇
(もう|コップ|カップ|グラス)<一杯>|<一杯>飲 = a cup, a glass = 한 잔, 한 그릇
<(一杯|いっぱい)>\s*(ください|どうぞ|いかが|お願い) = a cup, a glass = 한 잔, 한 그릇)";

/// What a word means beside others, if it has another main meaning. Else empty.
static std::string meaningBeside(const QString &sentence, const Json &word, bool korean) {
    static const auto meanings = [] {
        std::vector<std::pair<QRegularExpression, QStringList>> meanings;
        for (const QString &row : QString(meaningsBeside).trimmed().split('\n'))
            meanings.emplace_back(row.section(" = ", 0, 0), row.split(" = ").sliced(1));
        return meanings;
    }();
    QString marked = sentence;
    marked.insert(word["end"].get<qsizetype>(), '>').insert(word["start"].get<qsizetype>(), '<');
    for (const auto &[place, meaning] : meanings)
        if (marked.contains(place)) return meaning[korean].toStdString();
    return {};
}

/// Only what it counts for an amount that the dictionary lacks or has no translation of, or for
/// which it has a rare word: 分 in 十分後, and 足 in 靴下二足, which has no two legs. Nor has it
/// 日間. But it has all hours.
static Json withoutNumber(const Question &question, Json word) {
    const std::string base = word["base"], reading = word["reading"];
    const auto entries = entriesFor(question, base, reading);
    if (base.ends_with("日間") && !entries.empty()) return word;
    const bool korean = inKorean(question);
    const auto isCommon = [&](const Json &entry) {
        const bool isTranslated =
            !entry["senses"][0].value("koreanDefinitions", Json::array()).empty();
        return !entry["tags"].empty() && (isTranslated || !korean);
    };
    const QString written = QString::fromStdString(base), kana = QString::fromStdString(reading);
    if (entries.empty() && word["pos"] == "助数詞" && written.size() > 1 && written.endsWith("間"))
        word.update({{"base", written.chopped(1).toStdString()},
            {"reading", kana.chopped(2).toStdString()}});
    static const QRegularExpression clear("^何|目$|^[一二三四五六七八九十]+時$");
    if (std::ranges::any_of(entries, isCommon) || (written.contains(clear) && !entries.empty()))
        return word;
    if (const Json counter = amountIn(written); !counter.is_null())
        word.update(
            {{"base", counter["base"]}, {"reading", counter["reading"]}, {"pos", "助数詞"}});
    return word;
}

std::vector<SentenceWord> wordsOf(const Question &question, const QString &sentence) {
    std::vector<SentenceWord> words;
    for (Json &found : wordsOfCopiedText(*question.call, {sentence.toStdString()})) {
        if (!found["isTerm"]) continue;
        found["pos"] = partOfSpeechIn(sentence, found);
        const Json word = withoutNumber(question, found);
        const QString base = QString::fromStdString(word["base"]);
        const bool isInKanji = hasKanji(base) && sentence.contains(base[0]);
        // 人気 may be ひとけ, but a single kanji may only seem to be read so
        auto said = wordAs(question, word, !isInKanji || base.size() > 1);
        if (!said) continue;
        const std::string beside = meaningBeside(sentence, found, inKorean(question));
        if (!beside.empty()) said->meaning = beside;
        said->isCry = word["pos"] == "感動詞";
        said->isGuess = word["covered"].get<std::string>().empty() && !isInKanji;
        said->base = nfkc(QString::fromStdString(said->base)).toStdString();
        if (std::ranges::find(words, *said) == words.end()) words.push_back(*said);
    }
    return words;
}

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
        const auto isShared = [&](const Json &kind) { return has(other["senses"][0], kind); };
        if (std::ranges::any_of(kinds, isShared)) others.push_back(toldOf(question, other));
    }
    return others;
}

}  // namespace dev
