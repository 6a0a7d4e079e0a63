#include "devserver/providers/sentence_words.h"
#include "app/core/japanese.h"
#include "devserver/providers/entry_in_text.h"
#include "devserver/providers/word_entries.h"
#include "devserver/routes/copied_readings.h"
#include "devserver/text/korean.h"
#include "devserver/text/morphemes.h"
#include "devserver/text/numbers.h"
#include <QRegularExpression>

namespace dev {

/// The entry that has a word as this part of speech, with what it means then. The main meaning of
/// 中 in 会議中 is another.
static std::pair<Json, QStringList> entryAs(
    const std::vector<Json> &entries, const char *part, bool korean) {
    for (const Json &entry : entries)
        for (const Json &sense : entry["senses"])
            if (isUsedAs(sense, part) && !isUsedAs(sense, "prefix"))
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

}  // namespace dev
