#include "devserver/providers/sounds_in_kana.h"
#include "app/core/japanese.h"
#include "app/domain/text/hangul_reading.h"
#include "app/domain/text/romaji_kana.h"
#include "devserver/providers/any_case.h"
#include "devserver/text/korean.h"

namespace dev {

/// Whether a text is rather English, as "time" and "made in Japan", but not "made".
static bool isEnglish(const Call &call, const QString &text) {
    Json words = Json::array();
    for (const QString &word : text.split(' ')) words.push_back(word.toStdString());
    return !call.with({{"words", words}}).has(R"(
        select 1 from json_each(:words) where not exists (
            select 1 from dictionary.meanings join dictionary.entries e on e.rowid = entry
            where meaning in (value, 'to ' || value) and coalesce(taught, jlptLevel) is not null
                and place < iif(json_array_length(:words) = 1, 1, 2)))");
}

/// How a word or ending is read, of which beginners may leave out long vowels: ありがとう for
/// ありがと. Empty if there is none, or no everyday one.
static QString knownReading(const Call &call, const QString &kana, bool isEveryday) {
    const Json known =
        call.with({{"kana", kana.toStdString()}, {"katakana", hiraToKata(kana).toStdString()},
                      {"sound", soundKey(kana).toStdString()}, {"isEveryday", isEveryday}})
            .row(R"(
        select :kana as reading from dictionary.endings where instr(',' || replace(pattern, '〜', '') || ',', ',' || :kana || ',')
        union all select * from (
            select reading from (
                select rowid, reading, reading in (:kana, :katakana) as isSame, coalesce(taught, jlptLevel) is not null as isKnown,
                    taught is not null or coalesce(jlptLevel, 0) > 3 as isEveryday
                from dictionary.entries where reading in (:kana, :katakana) or sound = :sound)
            where isEveryday or not :isEveryday and (isSame or isKnown) order by isSame and isEveryday desc, isEveryday desc, isSame desc, rowid limit 1))");
    return known.is_null() ? QString() : QString::fromStdString(known["reading"]);
}

/// What a question asks about, between the words around it: "wa and ga" in "What do wa and ga
/// mean?".
struct Subject {
    qsizetype start = 0, end = 0;
    bool isMeaning = false;  // people ask what it means, so that even English words may be romaji
};

static Subject subjectOf(const QString &question) {
    static const QRegularExpression
        before = anyCase(
            "^(?:(?:and|can you|could you|please) )*"
            "(?:(?:what(?:['’]?s| is) )?(?:the )?(?:meaning of|difference between)|"
            "what(?:['’]?s| is| are| does| do| about)?|how about|explain|define|translate|"
            "tell me about|(?:how|when) (?:do|should|can) (?:i|you|we) use) "
            "(?!(?:do )?(?:you|we|they)\\b)"
            "(?:(?:the|an?|japanese|particles?|word|ending|suffix|phrase|sentence)\\b ?)*"),
        after = anyCase(
            "(?: (?:particles?|form|(?:mean(?:s|ing)?|do)(?: in .*)?|(?:used )?for|at the end .*|"
            "(?:in)?to english|in (?:english|japanese|hiragana|(?:a|this|that) sentence|"
            "[\"“'‘].*)))*[^\\p{L}]*$"),
        meaning = anyCase("\\bdoes\\b|\\bmean|\\bdiffer"),
        inJapanese = anyCase("in japanese|일본어로");
    const bool isTranslation = question.contains(inJapanese);
    if (hasHangul(question)) return {0, question.size(), !isTranslation};
    const qsizetype start = before.match(question).capturedLength();
    const auto rest = after.match(question, start);  // too long a text has none
    const qsizetype end = rest.hasMatch() ? rest.capturedStart() : question.size();
    const QString around = question.first(start) + question.sliced(end);
    return {start, end, around.contains(meaning) && !isTranslation};
}

/// The kana that somebody means by a word or sentence in romaji. Empty if it is rather English.
static QString kanaFor(const Call &call, const QString &romaji, bool isMeaning) {
    static const QHash<QString, QString> particles{{"wa", "は"}, {"o", "を"}, {"e", "へ"}};
    static const QRegularExpression article("^a ");  // "a game" has no かめ
    const QString letters = romaji.toLower(),
                  kana = particles.value(letters, readingOfRomaji(letters));
    const QString joined = QString(kana).remove(' ');
    if (!std::ranges::all_of(joined, isJapanese)) return {};
    const bool isWord = isEnglish(call, QString(letters).remove(article));
    const QString known = knownReading(call, joined, isWord);
    if (isWord) return isMeaning ? known : QString();
    if (!known.isEmpty()) return known;
    static const qsizetype sure = 5;  // fewer kana may be English by chance: "to me"
    QStringList words = kana.split(' ');
    for (QString &word : words) {
        const QString reading = knownReading(call, word, false);
        if (!reading.isEmpty()) word = reading;
        else if (!isMeaning && word.size() < sure) return {};
    }
    return words.join(' ');
}

static std::string withRomajiInKana(const Question &question) {
    static const QString word = "\\b(?!(?:and|or|vs|versus|in)\\b)[a-zā-ū]+";
    static const QRegularExpression romaji = anyCase(word + "(?:[ '’-]" + word + ")*");
    QString text = QString::fromStdString(question.text);
    if (std::ranges::any_of(text, isJapanese)) return question.text;
    const Subject subject = subjectOf(text);
    std::vector<QRegularExpressionMatch> asked;
    for (const auto &match : romaji.globalMatch(text.first(subject.end), subject.start))
        asked.insert(asked.begin(), match);
    for (const auto &match : asked) {
        const QString kana = kanaFor(*question.call, match.captured(), subject.isMeaning);
        if (kana.isEmpty()) return question.text;
        text.replace(match.capturedStart(), match.capturedLength(), kana);
    }
    return text.toStdString();
}

/// The everyday word that sounds like the Hangul. Empty if there is none or several, since Korean
/// mixes up their sounds, or if that is Korean.
static QString kanaOfHangul(const Call &call, const QString &hangul) {
    if (call.with({{"word", hangul.toStdString()}})
            .has("select 1 from dictionary.meanings where meaning = :word"))
        return {};
    QString found;
    for (const Json &entry : call.rows("select distinct reading from dictionary.entries "
                                       "where taught is not null or jlptLevel > 1")) {
        const QString kana = QString::fromStdString(entry["reading"]);
        if (!isHangulReading(hangul, kana)) continue;
        if (!found.isEmpty()) return {};
        found = kana;
    }
    return found;
}

std::string withSoundsInKana(const Question &question) {
    static const QRegularExpression sound(
        "^([가-힣]{3,}?)(데스[네카요]?)?([이가은는]|이란|란)? ?(?=(?:무슨|뜻|의미|뭐|뭔|무엇))");
    static const QHash<QString, QString> endings{
        {"데스", "です"}, {"데스네", "ですね"}, {"데스카", "ですか"}, {"데스요", "ですよ"}};
    QString text = QString::fromStdString(question.text);
    const auto asked = sound.match(text);
    if (!asked.hasMatch() || text.contains("일본어로")) return withRomajiInKana(question);
    const QString kana = kanaOfHangul(*question.call, asked.captured(1));
    if (kana.isEmpty()) return question.text;
    return text.replace(0, asked.capturedEnd(), kana + endings.value(asked.captured(2)) + " ")
        .toStdString();
}

}  // namespace dev
