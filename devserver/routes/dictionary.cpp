#include "devserver/routes/dictionary.h"
#include "app/core/japanese.h"
#include "devserver/core/edict.h"
#include "devserver/core/korean.h"
#include "devserver/routes/reports.h"
#include "devserver/routes/routes.h"
#include <QRegularExpression>
#include <set>

namespace dev {

/// Puts the sense that the wordbooks teach first: 揚げる is "to deep-fry" rather than "to raise".
static void preferTaught(Json &senses, const Json &meaning) {
    static const QRegularExpression separator("[,;] "), remark("^to | *\\([^)]*\\)");
    if (meaning.is_null() || senses.empty()) return;
    QStringList taught = QString::fromStdString(meaning).split(separator);
    const auto isTaught = [&](const Json &sense) {
        return std::ranges::any_of(sense["englishDefinitions"], [&](const Json &definition) {
            return taught.contains(QString::fromStdString(definition).remove(remark));
        });
    };
    taught.replaceInStrings(remark, "");
    if (isTaught(senses[0])) return;
    taught = taught.first(1);
    const auto sense = std::ranges::find_if(senses, isTaught);
    if (sense != senses.end()) std::rotate(senses.begin(), sense, sense + 1);
}

/// Words of system wordbooks have a JLPT level and a Korean meaning. The level of other common
/// words is estimated. What is usually written in kana comes so, unless the wordbooks teach its
/// kanji or they were asked for. 此れ, 是 and 之 are then the same word.
std::vector<Json> entriesOf(const Call &call, const std::string &where) {
    std::vector<Json> entries;
    std::set<std::pair<Json, Json>> seen;
    for (auto &entry : call.rows(R"(
             select e.id, e.term, e.reading, e.common, e.inKana, e.line, w.term as taught, w.meaning, w.meaningKo, coalesce(w.jlptLevel, e.jlptLevel) as level
             from dictionary.entries e left join dictionary.meanings m on m.entry = e.rowid and m.meaning = :meaning
             left join words w on w.dictionaryEntryId = e.id and w.userId = (select id from accounts order by rowid limit 1)
             where )" +
             where)) {
        auto senses = sensesOf(entry["line"]);
        const Json first = senses.empty() ? Json() : senses[0]["englishDefinitions"];
        preferTaught(senses, entry["meaning"]);
        if (!entry["meaningKo"].is_null() && !senses.empty())
            for (const auto &meaning : QString::fromStdString(entry["meaningKo"]).split(", "))
                senses[0]["koreanDefinitions"].push_back(meaning.toStdString());
        const Json level = entry["level"].is_null()
            ? Json::array()
            : Json::array({"jlpt-n" + entry["level"].dump()});
        const Json word = entry["term"] == entry["reading"] ? Json() : entry["term"];
        const Json inKana = {{"reading", entry["reading"]}, {"word", nullptr}};
        Json forms = {{{"reading", entry["reading"]}, {"word", word}}};
        if (!word.is_null() && entry["inKana"] == 1) {
            const bool isWanted = word == entry["taught"] || word == call.text("term");
            forms.insert(isWanted ? forms.end() : forms.begin(), inKana);
        }
        if (!seen.emplace(forms[0], first).second) continue;
        entries.push_back({{"id", entry["id"]}, {"japanese", forms}, {"jlpt", level},
            {"senses", senses}, {"slug", entry["term"]}, {"source", "edict"},
            {"tags", entry["common"] == 1 ? Json::array({"common"}) : Json::array()}});
    }
    return entries;
}

/// Also matches katakana used for emphasis, such as オレ for 俺.
static std::vector<Json> wordsWritten(Call &call, const Json &term) {
    call.values["term"] = term;
    call.values["sound"] = kataToHira(QString::fromStdString(term)).toStdString();
    return entriesOf(call,
        "(e.term = :term or e.reading in (:term, :sound)) order by e.common desc, w.term is :term "
        "desc, e.term = :term desc, w.jlptLevel desc, e.rowid limit 10");
}

/// The text as the dictionary writes it, or the longest expression or word that it begins with:
/// 骨が折れる for 骨が折れたので.
static std::vector<Json> wordsInflected(Call &call, const QString &text) {
    const QString wide = inFullWidth(text);
    auto found = wordsWritten(call, wide.toStdString());
    const auto words = wordsIn({wide.toStdString()});
    for (auto last = words.rbegin(); found.empty() && last != words.rend(); ++last) {
        const std::string base = (*last)["base"],
                          before = wide.left((*last)["start"].get<int>()).toStdString();
        // the base of some words is an expression
        found = wordsWritten(call, base.starts_with(before) ? base : before + base);
    }
    return found;
}

/// Writes doubled vowels as loanwords do: コオヒイ is コーヒー.
static QString withLongVowels(QString katakana) {
    static const QRegularExpression doubled(
        "(?<=[アカサタナハマヤラワガザダバパァャ])ア|(?<=[イキシチニヒミリギジヂビピィ])イ"
        "|(?<=[ウクスツヌフムユルグズヅブプヴゥュ])ウ|(?<=[エケセテネヘメレゲゼデベペェ])エ"
        "|(?<=[オコソトノホモヨロゴゾドボポォョ])オ");
    return katakana.replace(doubled, "ー");
}

/// Searches for exact words, the dictionary form of inflected words, prefixes, and English and
/// Korean meanings. Colloquial spellings such as 今日わ come after 今日は.
static Response lookUp(Call &call) {
    const QString text = nfkc(QString::fromStdString(call.text("q"))).trimmed(),
                  term = text.toLower();
    if (term.isEmpty()) return Json{{"data", Json::array()}};
    call.values["term"] = term.toStdString();
    call.values["hiragana"] = kataToHira(term).toStdString();
    call.values["katakana"] = hiraToKata(term).toStdString();
    call.values["meaning"] = call.text("term").substr(call.text("term").starts_with("to ") ? 3 : 0);
    call.values["forms"] = dictionaryFormsOf(term.toStdString());
    call.values["meanings"] = koreanForms(term.toStdString());
    const bool further = call.text("expand") == "true";
    auto found = entriesOf(call,
        (further ? R"(
        (instr(e.term, :term) or instr(e.reading, :hiragana) or instr(e.reading, :katakana) or instr(e.line, '/' || :term) or instr(e.line, ' ' || :term) or instr(w.meaningKo, :term)))"
                 : R"(
        e.rowid in (select rowid from dictionary.entries where term >= :term and term < :term || char(0x10ffff)
              union select rowid from dictionary.entries where reading >= :hiragana and reading < :hiragana || char(0x10ffff)
              union select rowid from dictionary.entries where reading >= :katakana and reading < :katakana || char(0x10ffff)
              union select k.rowid from json_each(:forms) cross join dictionary.entries k
                    on (term = value ->> 'base' or (common and reading = value ->> 'base')) and instr(line, value ->> 'inflection')
              union select entry from dictionary.meanings where meaning = :meaning
              union select k.rowid from json_each(:meanings) cross join dictionary.words cross join dictionary.entries k on k.id = entry
                    where instr(' ' || en || ', ' || ko || ',', ' ' || value || ',')))") +
            std::string(R"(
        order by e.common and :term in (e.term, e.reading) desc,
                 coalesce((select min(key) from json_each(:forms) where value ->> 'base' in (e.term, e.reading)
                           and instr(e.line, value ->> 'inflection')), 99),
                 :term in (e.term, e.reading, w.meaning, w.meaningKo) desc,
                 coalesce((select min(key) from json_each(:meanings) where instr(', ' || w.meaningKo || ',', ', ' || value || ',')), 99),
                 e.reading in (:hiragana, :katakana) desc, coalesce(m.place, 99), min(w.jlptLevel, 4) desc, e.common desc,
                 instr(substr(e.line, instr(e.line, '/'), 20), '(col)'), length(e.term), e.rowid limit )") +
            (further ? "50" : "20"));
    if (found.empty()) found = wordsWritten(call, withLongVowels(hiraToKata(term)).toStdString());
    if (found.empty()) found = wordsInflected(call, text);
    return Json{{"data", found}};
}

static Response lookUpAll(Call &call) {
    Json found = Json::object(), missing = Json::array();
    const Json terms = call.values.value("terms", Json::array());
    for (const auto &term : terms) {
        if (const auto entries = wordsWritten(call, term); entries.empty()) missing.push_back(term);
        else found[term.get<std::string>()] = entries;
    }
    return Json{{"found", found}, {"missing", missing}};
}

static Response segment(Call &call) {
    Json terms = Json::array(), spans = Json::array();
    std::set<std::pair<Json, Json>> seen;  // 角 is つの or かど
    for (const auto &word : wordsIn(call.values.value("lines", std::vector<std::string>()))) {
        const auto &base = word["base"], &reading = word["reading"];
        if (!word["isName"] && seen.emplace(base, reading).second)
            terms.push_back({{"base", base}, {"pos", word["pos"]}, {"reading", reading}});
        spans.push_back({{"end", word["end"]}, {"line", word["line"]}, {"reading", word["covered"]},
            {"start", word["start"]}, {"term", base}});
    }
    return Json{{"spans", spans}, {"terms", terms}};
}

static Response siblings(Call &call) {
    Json siblings = Json::array();
    for (const auto &entry : entriesOf(call,
             "e.term = (select term from dictionary.entries where id = :id) order by e.common "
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
        for (const auto &entry : entriesOf(call, "e.id = :dictionaryEntryId")) {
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
