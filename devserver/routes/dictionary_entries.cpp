#include "devserver/routes/dictionary_entries.h"
#include "devserver/core/edict.h"
#include <QRegularExpression>
#include <map>
#include <set>

namespace dev {

/// Puts a definition first, and the sense that has it. False if none of these senses does.
static bool putFirst(Json &senses, const QString &wanted, size_t count) {
    static const QRegularExpression remark("^(\\([^)]*\\) )?(to|the) | *\\([^)]*\\)");
    const QString plain = QString(wanted).remove(remark);
    const auto isWanted = [&](const Json &definition) {
        const QString text = QString::fromStdString(definition).toLower();
        return QString(text).remove(remark).trimmed() == plain ||
            QString(text).remove('(').remove(')').remove(remark) == plain;  // "(not) very"
    };
    for (auto sense = senses.begin(); sense != senses.begin() + count; ++sense) {
        auto &definitions = (*sense)["englishDefinitions"];
        const auto definition = std::ranges::find_if(definitions, isWanted);
        if (definition == definitions.end()) continue;
        std::rotate(definitions.begin(), definition, definition + 1);
        std::rotate(senses.begin(), sense, sense + 1);
        return true;
    }
    return false;
}

/// Puts the everyday meaning first: 揚げる is "to deep-fry" rather than "to raise", and 敵 "enemy"
/// rather than "menace". If the dictionary lacks that, it is a sense of its own, as "out of
/// service" of 回送, a bus, unless a synonym is in the main sense. What means several things, such
/// as "to get lost; to hesitate", tells all of them at once, since a text hardly says which is
/// meant.
static void preferTaught(Json &senses, const Json &meaning, const Json &also) {
    if (meaning.is_null() || senses.empty()) return;
    const auto partsOf = [](const Json &text) { return QString::fromStdString(text).split("; "); };
    const QStringList taught = partsOf(meaning), names = taught[0].split(", ");
    const auto isKnown = [&](const QString &name) {
        return putFirst(senses, name.toLower(), name == names[0] ? senses.size() : 1);
    };
    if (std::ranges::none_of(names, isKnown)) {
        Json own = {
            {"englishDefinitions", Json::array()}, {"partsOfSpeech", senses[0]["partsOfSpeech"]}};
        for (const QString &name : names) own["englishDefinitions"].push_back(name.toStdString());
        senses.insert(senses.begin(), own);
    }
    size_t place = 0;
    std::map<Json, Json> shorter;  // "to turn off" for "to turn off (e.g. the light)"
    const auto add = [&](const QString &other, bool isShown) {
        const QString name = other.section(", ", 0, 0);
        Json found = senses, definition = name.toStdString();
        if (putFirst(found, name.toLower(), found.size()))
            definition = found[0]["englishDefinitions"][0];
        else if (!isShown) return;
        if (isShown) shorter.emplace(definition, name.toStdString());
        Json &definitions = senses[0]["englishDefinitions"];
        const auto known = std::ranges::find(definitions, definition);
        if (known != definitions.end()) {
            if (size_t(known - definitions.begin()) <= place) return;
            definitions.erase(known);
        }
        definitions.insert(definitions.begin() + std::min(++place, definitions.size()), definition);
    };
    for (const QString &other : taught.sliced(1)) add(other, true);
    if (!also.is_null() && also != meaning)
        for (const QString &other : partsOf(also)) add(other, false);
    for (Json &definition : senses[0]["englishDefinitions"])
        if (const auto own = shorter.find(definition); own != shorter.end())
            definition = own->second;
}

/// What is usually written in kana comes so, unless the wordbooks teach its kanji or they were
/// asked for. 此れ, 是 and 之 are then the same word. Other pronunciations of a word follow, such
/// as ゆう for 言う.
std::vector<Json> entriesOf(const Call &call, const std::string &rest) {
    std::vector<Json> entries;
    std::set<std::pair<Json, Json>> seen;
    for (auto &entry : call.rows(R"(
            select e.*, (select json_group_array(reading) from dictionary.entries other where other.term = e.term and other.lexeme = e.lexeme
                         and other.reading <> e.reading) as "otherReadings[]" from dictionary.entries e )" +
             rest)) {
        auto senses = sensesOf(entry["line"]);
        const Json first = senses.empty() ? Json() : senses[0]["englishDefinitions"];
        preferTaught(senses, entry["en"], entry["alsoEn"]);
        const bool isListed = !entry["ko"].is_null();
        const auto translate = [](Json &sense, const Json &korean) {
            if (korean.is_null()) return;
            for (const auto &meaning : QString::fromStdString(korean).split(", "))
                sense["koreanDefinitions"].push_back(meaning.toStdString());
        };
        if (!senses.empty()) translate(senses[0], entry[isListed ? "ko" : "translation"]);
        for (const char *part : {"counter", "suffix"}) {
            const auto behind = std::ranges::find_if(senses, [&](const Json &sense) {
                const Json &parts = sense["partsOfSpeech"];
                return std::ranges::count(parts, part) && !std::ranges::count(parts, "prefix");
            });
            if (behind == senses.end()) continue;
            translate(*behind, entry["counted"]);
            break;
        }
        const Json level = entry["jlptLevel"].is_null()
            ? Json::array()
            : Json::array({"jlpt-n" + entry["jlptLevel"].dump()});
        const Json word = entry["term"] == entry["reading"] ? Json() : entry["term"];
        const Json inKana = {{"reading", entry["reading"]}, {"word", nullptr}};
        Json forms = {{{"reading", entry["reading"]}, {"word", word}}};
        if (!word.is_null() && entry["inKana"] == 1) {
            const bool isWanted = word == entry["taught"] || word == call.text("term");
            forms.insert(isWanted ? forms.end() : forms.begin(), inKana);
        }
        if (!seen.emplace(forms[0], first).second) continue;
        for (const auto &reading : entry["otherReadings"])
            forms.push_back({{"reading", reading}, {"word", word}});
        entries.push_back(
            {{"id", entry["id"]}, {"japanese", forms}, {"jlpt", level}, {"senses", senses},
                {"slug", entry["term"]}, {"source", isListed ? "wordbooks" : "edict"},
                {"tags", entry["common"] == 1 ? Json::array({"common"}) : Json::array()}});
    }
    return entries;
}

}  // namespace dev
