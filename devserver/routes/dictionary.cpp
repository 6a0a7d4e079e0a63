#include "devserver/routes/dictionary.h"
#include "app/core/japanese.h"
#include "devserver/routes/copied_readings.h"
#include "devserver/routes/dictionary_entries.h"
#include "devserver/routes/reports.h"
#include "devserver/routes/routes.h"
#include "devserver/text/dictionary_forms.h"
#include "devserver/text/english.h"
#include "devserver/text/korean.h"
#include "devserver/text/morphemes.h"
#include "devserver/text/numbers.h"
#include "devserver/text/segments.h"
#include <QLocale>
#include <QRegularExpression>
#include <set>

namespace dev {

Json meaningForms(const std::string &text) {
    return hasHangul(QString::fromStdString(text)) ? koreanForms(text) : englishForms(text);
}

/// The entries `k` of which the text may be a form.
static const std::string formsOf = R"(
    json_each(:forms) cross join dictionary.entries k
    on (k.term = value ->> 'base' or k.reading in (value ->> 'base', value ->> 'katakana')) and line glob value ->> 'kind')";

/// Whether a known word is the one that a text in kana has as a sentence.
static const std::string isHeard = R"(
    (ko is not null and reading = :heard ->> 'reading' and (term = :heard ->> 'base' or inKana and reading = :heard ->> 'base')))";

/// What is written like the text. ねえ calls somebody, and is no root.
static const std::string written = R"(
    select rowid as entry, case when reading = :said and common then 0.0001
                                when common and instr(line, ' /(exp)') then 0.001
                                when coalesce(taught, alsoKo) is null then 0.99
                                when term <> reading then iif(inKana, 0.01, 0.0001)
                                when instr(line, ' /(int') then 0.05
                                else iif(jlptLevel = 5, 0.7, 0.99) end as distance
    from dictionary.entries where term in (:term, :wide))";

/// What sounds like the text. Hardly anybody writes 以下 or 帰る in katakana: イカ and カエル are
/// animals. Words that have no kanji come before others: したい before 死体.
static const std::string sounding = R"(
    select rowid, case when :term = :katakana and :term <> :hiragana then iif(term = reading, 1, iif(not inKana, 30, iif(reading = :term, 0.5, 1)))
                       when ko is null then iif(jlptLevel, 1, 10)
                       when jlptLevel >= :known and :heard ->> 'covered' <> '' and )" +
    isHeard + R"( then 0.15
                       when iif(term = :hiragana, line not glob '*/(prt*', line glob '*/(exp*') then 0.15
                       else 0.3 end
    from dictionary.entries where reading in (:term, :hiragana, :katakana))";

/// What the text is a form of. いない is rather that of いる than 以内, since learners know it
/// better, and しない that of する, but よそう is 予想.
static const std::string inflected = R"(
    select k.rowid, iif(jlptLevel > :known and )" +
    isHeard +
    R"(, iif(k.reading = 'する', 0.05, 0.15), iif(jlptLevel, 10, 50)) * pow(8, value ->> 'endings' - 1) from )" +
    formsOf;

/// What somebody may mean by a text, as (entry, distance). Entries are sorted by how common they
/// are in everyday life, so that the product of both tells what is meant: 切手 rather than 切る by
/// きって.
static const std::string meant =
    written + " union all " + sounding + " union all " + inflected + R"(
    union all select entry, pow(10, value ->> 'rest') * pow(8, place) from json_each(:meanings) cross join dictionary.meanings on meaning = value ->> 'meaning')";

/// Words that sound alike, such as お父さん for おとさん, and what begins like the text. Who writes
/// long vowels, as in ゆうき, hardly means 雪, nor does シール mean 知る.
static const std::string similar = R"(
    union all select rowid, iif(ko is null, 1e6, iif(:sound = :hiragana, 4, iif(:term in (:katakana, :heard ->> 'reading'), 200, 10))) from dictionary.entries where sound = :sound
    union all select * from (select rowid, 1e20 from dictionary.entries where term >= :term and term < :term || char(0x10ffff) order by 1 limit 20)
    union all select * from (select rowid, 1e20 from dictionary.entries where reading >= :hiragana and reading < :hiragana || char(0x10ffff) order by 1 limit 20)
    union all select * from (select rowid, 1e20 from dictionary.entries where reading >= :katakana and reading < :katakana || char(0x10ffff) order by 1 limit 20)
    union all select * from (select entry, 1e20 from dictionary.meanings where :term >= '가' and meaning >= :term and meaning < :term || char(0x10ffff) order by 1 limit 20))";

/// Beginners often don't hear ん, as in "konichiwa".
static const std::string withoutN = R"(
    select rowid as entry, iif(ko is null, 1000, 1) as distance from dictionary.entries where replace(sound, 'ん', '') = replace(:sound, 'ん', ''))";

static const std::string containing = R"(
    select rowid as entry, 1 as distance from dictionary.entries
    where instr(term, :term) or instr(reading, :hiragana) or instr(reading, :katakana) or instr(line, '/' || :term) or instr(line, ' ' || :term)
          or instr(ko, :term) or instr(alsoKo, :term) or instr(translation, :term))";

/// The learner's own spelling of a word, if the one that was found usually means another word: 上る
/// is のぼる, so that nobody recognizes the known 上がる in it.
static const std::string ownSpelling = R"(
    (select own.rowid from words w join dictionary.entries own on own.term = w.term and own.reading = w.reading and own.lexeme = w.termId
     where w.userId = :me and w.termId = near.lexeme and exists (
         select 1 from dictionary.entries usual where usual.term = near.term and usual.lexeme <> near.lexeme and usual.rowid < entry)))";

/// The spelling in the same kana, of words without kanji: がっかり, though ガッカリ is more common.
static const std::string askedSpelling = R"(
    (select asked.rowid from dictionary.entries asked
     where near.term in (:hiragana, :katakana) and asked.lexeme = near.lexeme
           and asked.term = :term and asked.reading = :term))";

/// One spelling of each word: the `preferred` one, if there is any.
static std::vector<Json> nearest(Call &call, const QString &text, const std::string &found,
    int count, const std::string &preferred = "null") {
    const QString term = text.toLower();
    call.values["term"] = term.toStdString();
    call.values["wide"] = inFullWidth(text).toStdString();
    call.values["hiragana"] = kataToHira(term).toStdString();
    call.values["katakana"] = hiraToKata(term).toStdString();
    call.values["sound"] = soundKey(kataToHira(term)).toStdString();
    return entriesOf(call,
        "join (select entry, lexeme, term, min(distance * (entry + 300)) as distance from (" +
            found +
            ") cross join dictionary.entries k on k.rowid = entry group by lexeme order by 4 "
            "limit " +
            std::to_string(count) + ") near on e.rowid = coalesce(" + preferred + ", " +
            askedSpelling + ", entry) order by distance");
}

/// The words of a longer text, beginning with the longest expression at its start: 骨が折れる for
/// 骨が折れたので.
static std::vector<Json> wordsWithin(
    Call &call, const QString &text, const std::vector<Json> &words) {
    Json terms = words;
    for (const Json &word : words) {
        const std::string base = word["base"], before = text.left(word["start"]).toStdString();
        const Json whole = {{"base", base.starts_with(before) ? base : before + base}};
        if (!before.empty()) terms.insert(terms.begin(), whole);
    }
    call.values["terms"] = terms;
    return entriesOf(call, R"(
        join (select key, k.rowid as entry, min(k.rowid + 1e6 * (k.reading is not value ->> 'reading')) from json_each(:terms)
              cross join dictionary.entries k on k.term = value ->> 'base' or k.reading = value ->> 'base' group by key) on entry = e.rowid order by key)");
}

/// Whether a text may be a form of a word that people know.
static bool isForm(const Call &call, const std::string &text) {
    return call.with({{"forms", dictionaryFormsOf(text)}})
        .has("select 1 from " + formsOf + " where jlptLevel");
}

/// Whether no word sounds like a text in kana, not even one that beginners misspell.
static bool isNoWord(const Call &call, const std::string &text) {
    const std::string sound = soundKey(QString::fromStdString(text)).toStdString();
    return !call.with({{"sound", sound}}).has(R"(
        select 1 from dictionary.entries where sound = :sound
        union all select 1 from dictionary.entries where replace(sound, 'ん', '') = replace(:sound, 'ん', ''))");
}

/// Whether a text in kana has a noun and further words: はがいたい has no 剥ぐ, but またない is
/// from 待つ.
static bool isSentence(const Call &call, const std::vector<Json> &words, const std::string &text) {
    static const std::set<std::string> further{"名詞", "動詞", "形容詞"};
    return words.size() > 1 && words[0]["pos"] == "名詞" && further.contains(words[1]["pos"]) &&
        !isForm(call, text) && isNoWord(call, text);
}

/// Tells which word a text in kana has as a sentence, and how well learners know those that sound
/// like it. What has only grammar is from する.
static void hear(Call &call, const std::vector<Json> &words, const std::string &text) {
    if (words.size() > 1 || kataToHira(QString::fromStdString(text)).toStdString() != text) return;
    static const Json onlyGrammar = {{"base", "する"}, {"reading", "する"}};
    call.values["heard"] = words.empty() ? onlyGrammar : words[0];
    const std::string katakana = hiraToKata(QString::fromStdString(text)).toStdString();
    call.values.update(call.with({{"text", text}, {"katakana", katakana}}).row(R"(
        select coalesce(max(iif(line glob '*/([va]*', 5, jlptLevel)), 0) as known
        from dictionary.entries where reading in (:text, :katakana) and ko is not null)"));
}

/// What an amount counts, and the amount itself if the dictionary has it with this reading:
/// じゅっぷん isn't 十分, "enough". Nothing for other texts, but にまんえん is hardly 人前.
static std::vector<Json> amountWords(const Call &call, const QString &text) {
    static const QRegularExpression number(
        "^([一二三四五六七八九十百千万何]|い[ちっ]|に|さん|よ|し|ご|ろ[くっ]|なな|は[ちっ]|きゅう|"
        "く|じゅ|ひゃ|せん)");
    const Call asked = call.with({{"text", text.toStdString()}});
    if (!text.contains(number) || asked.has(R"(
        select 1 from dictionary.entries where term = :text or (reading = :text and ko is not null))"))
        return {};
    const Json counter = amountIn(text);
    if (counter.is_null()) return {};
    const std::string whole =
        counter["number"].get<std::string>() + counter["base"].get<std::string>();
    const Json read = asked.with({{"whole", whole}, {"isRead", isKana(text)}}).row(R"(
        select term as base, reading, 0 as start from dictionary.entries
        where term = :whole and (instr(:text, reading) = 1 or not :isRead) order by rowid limit 1)");
    std::vector<Json> words{
        {{"base", counter["base"]}, {"reading", counter["reading"]}, {"start", 0}}};
    if (!read.is_null()) words.insert(words.begin(), read);
    return words;
}

/// A number in kana and what else sounds so: 二千 before 似せる, but after a word that learners
/// know, such as 戦後. The dictionary lacks most numbers. Nothing for other texts and for single
/// digits.
static std::vector<Json> numberWords(Call &call, const QString &text) {
    const std::string reading = kataToHira(text).toStdString();
    const auto [written, value] = numberIn(kataToHira(text));
    if (written.size() < 2) return {};
    const std::string number = written.toStdString();
    call.values["number"] = number;
    auto found = nearest(call, text,
        R"(
        select rowid as entry, iif(term = :number or ko is not null, 1e-9, 1) as distance from dictionary.entries where reading = :hiragana)" +
            similar,
        20);
    if (call.has("select 1 from dictionary.entries where (term, reading) = (:number, :hiragana)"))
        return found;
    const auto isKnown = [&](const Json &entry) {
        return entry["source"] == "wordbooks" && entry["japanese"][0]["reading"] == reading;
    };
    const Json digits = Json::array({QLocale(QLocale::English).toString(value).toStdString()}),
               form = {{"reading", reading}, {"word", number}},
               sense = {{"englishDefinitions", digits}, {"koreanDefinitions", digits},
                   {"partsOfSpeech", Json::array({"numeral"})}};
    const Json entry = {{"id", call.row("select idOf(:number, :hiragana) as id")["id"]},
        {"japanese", Json::array({form})}, {"jlpt", Json::array()},
        {"senses", Json::array({sense})}, {"slug", number}, {"source", "edict"},
        {"tags", Json::array()}};
    found.insert(std::ranges::find_if_not(found, isKnown), entry);
    return found;
}

/// A number in digits as it is written if that is one character, otherwise as it is read: 千 for
/// 1,000, and にじゅういち for 21. Other texts stay.
static QString withDigitsRead(const QString &text) {
    static const QRegularExpression digits("^[1-9](\\d{0,7}|\\d{0,2}(,\\d{3})+)$");
    if (text.size() > 10 || !text.contains(digits)) return text;
    const QString reading = readingOfNumber(QString(text).remove(',').toInt()),
                  written = numberIn(reading).written;
    return written.size() == 1 ? written : reading;
}

/// Whether a text has a prefix, but ごみだし hasn't.
static bool hasPrefix(const QString &text) {
    if (text.size() < 3 || !QStringView(u"おご").contains(text[0])) return false;
    if (text[0] == u'お' || hasKanji(text)) return true;
    const auto words = wordsIn({text.toStdString()});
    return words.size() != 1 || words[0]["start"] != 0;
}

/// The word itself where the dictionary has no polite form: 肉 for おにく, though that is also a
/// rare plant, but nothing for おした, which is from 押す, nor for お下がり, a hand-me-down.
static QString withoutPoliteness(const Call &call, const QString &text) {
    if (!hasPrefix(text)) return text;
    const QString plain = text.sliced(1);
    const Call asked = call.with({{"text", text.toStdString()}, {"plain", plain.toStdString()},
        {"katakana", hiraToKata(text).toStdString()}});
    const auto isKnown = [&](const char *condition) {
        return asked.has("select 1 from dictionary.entries where " + std::string(condition));
    };
    const bool isEasy = isKnown(hasKanji(text)
                       ? "term = :plain and jlptLevel > 3 and instr(line, '(n')"
                       : "reading = :plain and jlptLevel > 3 and instr(line, '(n')"),
               isNoun = isEasy ||
        isKnown(hasKanji(text) ? "term = :plain and jlptLevel and instr(line, '(n')"
                               : "reading = :plain and common and instr(line, '(n')"),
               isWord = isKnown(":text in (term, reading) and ko is not null") ||
        isKnown("reading in (:text, :katakana) and common and jlptLevel > 2") ||
        (hasKanji(text) &&
            isKnown(isEasy ? "term = :text and (common or inKana)" : "term = :text")) ||
        (!isEasy && isKnown(":text in (term, reading) and (common or inKana)"));
    return !isWord && isNoun && !isForm(call, text.toStdString()) ? plain : text;
}

static bool isEntry(const Call &call, const QString &text) {
    return call.with({{"text", text.toStdString()}, {"katakana", hiraToKata(text).toStdString()}})
        .has(
            "select 1 from dictionary.entries where term = :text or reading in (:text, :katakana)");
}

/// きって for きってです, but そうですね is an expression.
static QString withoutCopula(const Call &call, const QString &text) {
    static const QRegularExpression copula("(?<=.)です[かねよ]*$");
    return text.contains(copula) && !isEntry(call, text) ? QString(text).remove(copula) : text;
}

/// Without the ー with which somebody draws out what they say, as in いいよー and すきー, unless
/// that is a word of its own, as はーい and コーヒー.
static QString notDrawnOut(const Call &call, const QString &text) {
    static const QRegularExpression drawn("(?<=^[ぁ-ゖ]|[ぁ-ゖ]{2})ー+$");
    return text.contains(drawn) && !isEntry(call, text) ? QString(text).remove(drawn) : text;
}

/// Finds words by their spelling, reading, inflected forms, beginning, and meanings.
static Response lookUp(Call &call) {
    static const QRegularExpression marks(
        "^[^\\p{L}\\p{N}]+|[^\\p{L}\\p{N}]+$", QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression blanks(
        "(?<=[ぁ-ー\\p{Han}]) +(?=[ぁ-ー\\p{Han}])"),  // もし もし
        stated("(です|だ)[かねよ]*$"), misspelt("^(こんにち|こんばん)わ$"),
        spoken("^([そど])っか$"), asking("^なん(?=です|の$)");
    QString text = nfkc(QString::fromStdString(call.text("q")));
    text = text.remove(marks).remove(blanks).replace(misspelt, "\\1は");
    text = notDrawnOut(call, text);
    text.replace(spoken, text.startsWith(u'そ') ? "そうか" : "どこか").replace(asking, "何");
    if (text.isEmpty()) return Json{{"data", Json::array()}};
    text = withDigitsRead(text);
    for (const QString &number : {text, QString(text).remove(stated)})  // ごじゅうはちです
        if (const auto numbers = numberWords(call, number); !numbers.empty())
            return Json{{"data", numbers}};
    if (const auto amount = amountWords(call, text); !amount.empty())
        return Json{{"data", wordsWithin(call, text, amount)}};
    text = withoutPoliteness(call, withoutCopula(call, text));
    const QString wide = inFullWidth(text);
    if (call.text("expand") == "true") return Json{{"data", nearest(call, text, containing, 50)}};
    const std::string term = text.toLower().toStdString();
    const auto words = wordsIn({wide.toStdString()});
    if (words.size() == 1 && words[0]["base"] == wide.toStdString() && hasKanji(text))
        call.values["said"] = words[0]["reading"];
    call.values["forms"] = dictionaryFormsOf(term);
    if (isKana(text) && isSentence(call, words, term))
        return Json{{"data", wordsWithin(call, wide, words)}};
    if (isKana(text)) hear(call, words, term);
    call.values["meanings"] = meaningForms(term);
    auto found = nearest(call, text, meant + similar, 20, ownSpelling);
    if (found.empty() && isKana(text)) found = nearest(call, text, withoutN, 20);
    if (found.empty() && text.contains(' ')) {
        call.values["meanings"] = englishWords(term);
        found = nearest(call, text, meant, 10);
    }
    if (found.empty()) found = wordsWithin(call, wide, words);
    return Json{{"data", found}};
}

/// Finds words by their spelling and reading, also in katakana for emphasis, such as オレ for 俺,
/// and by a meaning. In a text, 金 isn't the learner's お金.
std::vector<Json> entriesInText(Call call, const std::string &term) {
    call.values["meanings"] = meaningForms(term);
    return nearest(call, QString::fromStdString(term), meant, 10);
}

static Response lookUpAll(Call &call) {
    Json found = Json::object(), missing = Json::array();
    const Json terms = call.values.value("terms", Json::array());
    for (const auto &term : terms) {
        const auto entries = entriesInText(call, term);
        if (entries.empty()) missing.push_back(term);
        else found[term.get<std::string>()] = entries;
    }
    return Json{{"found", found}, {"missing", missing}};
}

static Response segment(Call &call) {
    Json terms = Json::array(), spans = Json::array();
    std::set<std::pair<Json, Json>> seen;  // 角 is つの or かど
    const auto lines = call.values.value("lines", std::vector<std::string>());
    for (const auto &word : wordsOfCopiedText(call, lines)) {
        const auto &base = word["base"], &reading = word["reading"];
        if (word["isTerm"] && seen.emplace(base, reading).second)
            terms.push_back({{"base", base}, {"pos", word["pos"]}, {"reading", reading}});
        spans.push_back({{"end", word["end"]}, {"line", word["line"]}, {"reading", word["covered"]},
            {"start", word["start"]}, {"term", base}});
    }
    return Json{{"spans", spans}, {"terms", terms}};
}

static Response siblings(Call &call) {
    Json siblings = Json::array();
    for (const auto &entry :
        entriesOf(call,
            "where e.term = (select term from dictionary.entries where id = :id) order by e.common "
            "desc, e.rowid")) {
        call.values["sibling"] = entry["id"];
        Json meanings = Json::array(), meaningsKo = Json::array();
        for (const auto &sense : entry["senses"]) {
            for (const auto &meaning : sense["englishDefinitions"]) meanings.push_back(meaning);
            for (const auto &meaning : sense.value("koreanDefinitions", Json::array()))
                meaningsKo.push_back(meaning);
        }
        const auto requested = call.rows(
            "select kind from contentRequests where userId = :me and dictionaryEntryId = :sibling");
        siblings.push_back({{"current", entry["id"] == call.values["id"]},
            {"exampleRequested", !requested.empty()}, {"id", entry["id"]},
            {"idiomRequested", false}, {"meanings", meanings}, {"meaningsKo", meaningsKo},
            {"reading", entry["japanese"][0]["reading"]}, {"term", entry["slug"]}});
    }
    return Json{{"siblings", siblings}};
}

static Response requestContent(Call &call) {
    call.run("insert or ignore into contentRequests values (:me, :id, :kind)");
    return 204;
}

static Response reportError(Call &call) {
    Report error{.kind = "dictionary",
        .subject = call.text("kanjiCharacter"),
        .detail = call.text("detail"),
        .note = call.text("note")};
    if (error.subject.empty())
        for (const auto &entry : entriesOf(call, "where e.id = :dictionaryEntryId")) {
            error.subject = entry["slug"];
            error.reading = entry["japanese"][0]["reading"];
        }
    return report(call, error);
}

std::vector<Route> dictionaryRoutes() {
    return {
        {"GET", "/v1/dictionary", lookUp},
        {"POST", "/v1/dictionary/batch", lookUpAll},
        {"POST", "/v1/dictionary/cached-batch", lookUpAll},
        {"POST", "/v1/dictionary/resolve-batch", lookUpAll},
        {"POST", "/v1/dictionary/segment", segment},
        {"GET", "/v1/dictionary-entries/{id}/siblings", siblings},
        {"POST", "/v1/dictionary-entries/{id}/content-requests", requestContent},
        {"POST", "/v1/dictionary/error-reports", reportError},
        {"POST", "/v1/dictionary/word-requests",
            [](Call &call) {
                return report(call, {.kind = "word_request", .subject = call.text("term")});
            }},
    };
}

}  // namespace dev
