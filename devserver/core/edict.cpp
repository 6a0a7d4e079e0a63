/*
 * Takes the text lines of the word and kanji dictionaries apart into JSON, and attaches the
 * database made from them. For a word, sensesOf splits the line at its slashes and gives each part
 * to takeCodes, which strips the leading codes and opens senses in the shared list; the remaining
 * definition then goes to the last sense. For a kanji, kanjiOf tells the fields apart by their
 * first character.
 */
#include "devserver/core/edict.h"
#include <QCoreApplication>
#include <QRegularExpression>
#include <QStringList>
#include <map>

namespace dev {

/// Name of a part of speech by its code. Empty for other codes.
static std::string partOfSpeech(const std::string &code) {
    static const std::map<std::string, std::string> names = {{"n", "noun"}, {"pn", "pronoun"},
        {"num", "numeral"}, {"ctr", "counter"}, {"n-suf", "suffix"}, {"suf", "suffix"},
        {"n-pref", "prefix"}, {"pref", "prefix"}, {"vs", "suru verb"}, {"vs-i", "suru verb"},
        {"vs-s", "suru verb"}, {"vk", "kuru verb"}, {"vt", "transitive"}, {"vi", "intransitive"},
        {"adj-i", "i-adjective"}, {"adj-ix", "i-adjective"}, {"adj-na", "na-adjective"},
        {"adj-no", "no-adjective"}, {"adj-pn", "pre-noun adjectival"}, {"adj-t", "taru adjective"},
        {"adv", "adverb"}, {"adv-to", "adverb"}, {"n-adv", "adverb"}, {"exp", "expression"},
        {"int", "interjection"}, {"conj", "conjunction"}, {"prt", "particle"}, {"aux", "auxiliary"},
        {"aux-v", "auxiliary verb"}, {"cop", "copula"}};
    // Exact codes go first; the prefixes then cover the many verb classes, so v5r and v5k are both
    // godan verbs.
    if (const auto name = names.find(code); name != names.end()) return name->second;
    if (code.starts_with("v1")) return "ichidan verb";
    return code.starts_with("v5") ? "godan verb" : "";
}

/// Whether it tells something about the word, as "v5r", "2", "ksb:" (a dialect) and "abbr" do.
/// Other words in parentheses belong to the definition: "(raw) material".
static bool isCode(const QString &text) {
    static const QRegularExpression others(
        "^(\\d+|v\\d[a-z-]*|adj-[a-z]+|[a-z]+:|abbr|anat|arch|archit|art|astron|ateji|audvid|"
        "aux-adj|aviat|baseb|biochem|biol|bot|Buddh|bus|chem|chn|Christn|col|comp|cryst|dated|"
        "derog|ecol|econ|electr|engr|ent|fam|fem|finc|food|genet|geol|geom|gikun|golf|gramm|"
        "hanaf|hist|hon|hum|id|iK|ik|io|joc|law|ling|litf|logic|m-sl|MA|mahj|male|manga|math|"
        "mech|med|mil|mining|music|n-t|net-sl|noh|obs|obsc|ok|oK|on-mim|ornith|person|pharm|"
        "phil|photo|physics|physiol|place|poet|pol|proverb|psych|quote|rare|sens|Shinto|shogi|"
        "sl|sports|sumo|tradem|uk|unc|vidg|vn|vr|vs-c|vulg|vz|yoji|zool)$");
    // The pattern is anchored at both ends, so a word that merely contains a code, such as "raw",
    // is none.
    return !partOfSpeech(text.toStdString()).empty() || others.match(text).hasMatch();
}

/// What learners must know before they use a word.
static std::string warning(const std::string &code) {
    // This is compared with a whole group, so the code must stand alone in its parentheses.
    return code == "derog" ? "(derogatory) " : code == "vulg" ? "(vulgar) " : "";
}

/// Removes leading codes such as "(v1,vt) (1) (col) " from a definition. A number starts a new
/// sense.
static std::string takeCodes(std::string text, Json &senses) {
    std::string warnings;
    while (text.starts_with("(")) {
        const auto end = text.find(") ");
        const auto codes = text.substr(1, end == std::string::npos ? end : end - 1);
        const QStringList parts = QString::fromStdString(codes).split(',');
        // One part that is no code ends the loop, and the whole group stays in the definition.
        // This also guards the next line, which needs a valid end.
        if (end == std::string::npos || !std::ranges::all_of(parts, isCode)) break;
        text = text.substr(end + 2);
        const bool numbered = codes.find_first_not_of("0123456789") == std::string::npos;
        // Any group opens a sense if the last one already has a definition. In "(v1,vt) (1) to
        // eat", the first group opens it and (1) adds nothing; in the next part, (2) opens
        // another.
        if (senses.empty() || !senses.back()["englishDefinitions"].empty()) {
            // A number continues the entry, so (2) takes over ichidan verb and transitive from
            // sense 1. Other codes start with an empty list, which the loop below fills.
            const Json same =
                numbered && !senses.empty() ? senses.back()["partsOfSpeech"] : Json::array();
            senses.push_back({{"englishDefinitions", Json::array()}, {"partsOfSpeech", same}});
        }
        // obsolete: nobody who says まさか means "indeed"
        if (codes == "obs" || codes == "obsc" || codes == "arch")
            senses.back()["partsOfSpeech"].clear();
        warnings += warning(codes);
        for (const QString &code : parts)
            if (const auto part = partOfSpeech(code.toStdString()); !part.empty())
                senses.back()["partsOfSpeech"].push_back(part);
    }
    // The warnings go back in front of the text, since the groups they came from have been cut
    // off.
    return warnings + text;
}

Json sensesOf(const std::string &line) {
    // source language of a loanword
    static const QRegularExpression origin("\\(([a-z]{3}|wasei):[^)]*\\)");
    Json senses = Json::array();
    // The line must have a blank and a slash behind its head; everything up to there is skipped.
    for (const auto &part :
        QByteArray::fromStdString(line.substr(line.find(" /") + 2)).split('/')) {
        // The slash at the end of the line yields an empty part, and (P) marks a common word, not
        // a meaning.
        if (part.trimmed().isEmpty() || part == "(P)") continue;
        const auto definition = takeCodes(part.toStdString(), senses);
        // A definition without codes at the start of a line still needs a sense to go into.
        if (senses.empty())
            senses.push_back(
                {{"englishDefinitions", Json::array()}, {"partsOfSpeech", Json::array()}});
        // A part that only names the source language becomes empty and is dropped, so the sense
        // stays open for the next definition.
        const auto plain = QString::fromStdString(definition).remove(origin).simplified();
        if (!plain.isEmpty()) senses.back()["englishDefinitions"].push_back(plain.toStdString());
    }
    return senses;
}

Json kanjiOf(const std::string &line) {
    const auto words = QString::fromStdString(line).split(' ', Qt::SkipEmptyParts);
    const auto none = Json::array();
    Json entry = {{"frequency", nullptr}, {"grade", nullptr}, {"strokeCount", nullptr},
        {"on", none}, {"kun", none}, {"meanings", none}};
    const std::map<QChar, const char *> numbers = {
        {'G', "grade"}, {'S', "strokeCount"}, {'F', "frequency"}};
    bool names = false;
    // The first two fields are the character itself and its JIS code. Fields that fit no case
    // below are passed over.
    for (const auto &word : words.mid(2)) {
        const auto number = numbers.find(word[0]);
        const bool katakana = word[0].unicode() >= 0x30a0 && word[0].unicode() <= 0x30ff;
        const bool hiragana = word[0].unicode() >= 0x3040 && word[0].unicode() < 0x30a0;
        bool isNumber = false;
        const int value = word.mid(1).toInt(&isNumber);
        if (isNumber && number != numbers.end()) {
            // The first number of a kind counts: S7 S8 gives the stroke count 7. What the line
            // lacks stays null.
            if (entry[number->second].is_null()) entry[number->second] = value;
        } else if (word == "T1" || word == "T2") names = true;
        else if (!names && katakana) entry["on"].push_back(word.toStdString());
        else if (!names && (word[0] == '-' || hiragana)) entry["kun"].push_back(word.toStdString());
    }
    // Meanings may contain blanks, as {rank next} does, so they are cut from the whole line
    // instead of its words.
    for (const auto &meaning : QString::fromStdString(line).split('{').mid(1))
        entry["meanings"].push_back(meaning.section('}', 0, 0).toStdString());
    return entry;
}

std::string dictionaryFile(const char *name) {
    // The path is known only once the QCoreApplication exists.
    return (QCoreApplication::applicationDirPath() + "/dictionaries/" + name).toStdString();
}

void attachDictionary(Database &data) {
    // Call this once for each connection: SQLite refuses a second database with the same name.
    data.rows("attach :file as dictionary", {{"file", dictionaryFile("dictionary.sqlite")}});
}

}  // namespace dev
