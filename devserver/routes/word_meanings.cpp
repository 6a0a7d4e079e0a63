#include "devserver/routes/word_meanings.h"
#include "devserver/routes/dictionary_entries.h"
#include "devserver/routes/words.h"
#include "devserver/text/korean.h"
#include <QRegularExpression>

namespace dev {

/// The meaning of a dictionary entry in both languages. Rare words have no Korean one.
static Json meaningsOf(const Call &call, const Json &entryId) {
    const Call one = call.with({{"entryId", entryId}});
    Json known = one.row(
        "select en, coalesce(ko, translation) as ko from dictionary.entries where id = :entryId");
    if (known.is_null()) return known;
    const Json senses = entriesOf(one, "where e.id = :entryId")[0]["senses"];  // as it is offered
    std::string first;
    for (const std::string each : senses[0]["englishDefinitions"])
        first += (first.empty() ? "" : ", ") + each;
    known["firstSense"] = first;
    if (known["en"].is_null()) known["en"] = first;
    return known;
}

/// Whether a learner with this language can't be expected to read the text.
static bool isForeign(const std::string &text, const std::string &locale) {
    static const QRegularExpression latin("\\p{Latin}");
    const QString letters = QString::fromStdString(text);
    const bool isKorean = hasHangul(letters);
    return locale == "ko" ? !isKorean && letters.contains(latin) : isKorean;
}

/// Whether the text is the first of these meanings, or has some with the first one among them: a
/// list puts its own one first.
static bool isFirstOf(const std::string &all, const std::string &text) {
    const QStringList known = QString::fromStdString(all).split(", "),
                      its = QString::fromStdString(text).split(", ");
    return its.contains(known.first()) &&
        std::ranges::all_of(its, [&](const QString &each) { return known.contains(each); });
}

void translate(const Call &call, Json &word) {
    const std::string locale = call.text("locale"), written = word["meaning"];
    if (!isForeign(written, locale)) return;
    const Json known = meaningsOf(call, word["dictionaryEntryId"]);
    if (known.is_null() || known[locale].is_null()) return;
    const std::string translated = known[locale];
    const bool isTaken =
        std::ranges::any_of(std::array{"firstSense", "en", "ko"}, [&](const char *name) {
            return !known[name].is_null() && isFirstOf(known[name], written);
        });
    word["meaning"] = isTaken ? translated : translated + ", " + written;
}

Json newMeanings(const Call &call) {
    const std::string given = call.text("meaning");
    const Json own = {{"meaning", given}, {"meaningKo", nullptr}};
    const Json known = meaningsOf(call, call.values["dictionaryEntryId"]);
    if (known.is_null() || known["ko"].is_null()) return own;
    const std::string korean = known["ko"];
    if (isFirstOf(korean, given)) return {{"meaning", known["en"]}, {"meaningKo", given}};
    const bool isTaken = call.text("locale") != "ko" && isFirstOf(known["firstSense"], given);
    return isTaken ? Json{{"meaning", given}, {"meaningKo", korean}} : own;
}

/// Whether the texts share a meaning, as "market (economy)" and "fair, market" do.
static bool shareMeaning(const std::string &one, const std::string &other) {
    static const QRegularExpression comma("\\s*[,;]\\s*"), marks("[^\\p{L}\\p{N}]+");
    const auto meanings = [](const std::string &text) {
        QStringList plain;
        for (const QString &each : QString::fromStdString(text).split(comma, Qt::SkipEmptyParts))
            plain += ' ' + QString(each.toLower()).replace(marks, " ").trimmed() + ' ';
        return plain;
    };
    const QStringList others = meanings(other);
    return std::ranges::any_of(meanings(one), [&](const QString &each) {
        return std::ranges::any_of(
            others, [&](const QString &its) { return its.contains(each) || each.contains(its); });
    });
}

Json shownWord(const Call &call) {
    Json shown;
    for (const char *locale : {"en", "ko"})
        shown[locale] = wordOf(call.with({{"locale", locale}}), call.values["id"]);
    return shown;
}

/// Whether this is what the dictionary has for another reading of the word.
static bool isOfOtherReading(const Call &call, const Json &word, const std::string &meaning) {
    const auto others = call.with(word).rows(
        "select id from dictionary.entries where term = :term and reading <> :reading");
    return std::ranges::any_of(others, [&](const Json &entry) {
        return isFirstOf(meaningsOf(call, entry["id"])["firstSense"], meaning);
    });
}

/// The translation after a correction of the word: one that was taken from the dictionary follows
/// what that has now. If it has none, the old one holds if the learner's own text fits both words.
static std::string correctedTranslation(const std::string &translation, const std::string &own,
    const char *language, const Json &formerlyKnown, const Json &known) {
    if (formerlyKnown.is_null() || known.is_null() || formerlyKnown[language].is_null() ||
        !isFirstOf(formerlyKnown[language], translation))
        return translation;
    if (!known[language].is_null()) return known[language];
    const bool fitsBoth =
        shareMeaning(known["firstSense"], own) && shareMeaning(formerlyKnown["firstSense"], own);
    return fitsBoth ? translation : own;
}

Json changedMeanings(const Call &call, const Json &former) {
    const bool isKorean = call.text("locale") == "ko";
    const char *const language = isKorean ? "ko" : "en", *const other = isKorean ? "en" : "ko";
    const std::string given = call.text("meaning");
    const Json &before = former[language], now = wordOf(call, call.values["id"]);
    std::string own = before["meaning"], translation = former[other]["meaning"];
    const bool isNew = !given.empty() && given != own;
    const bool isCorrected = now["term"] != before["term"] || now["reading"] != before["reading"];
    if (!isNew && !isCorrected) return {{"meaning", nullptr}};
    const bool isOther = isCorrected && !shareMeaning(own, given);
    const bool isTranslation = isForeign(own, language) && !isForeign(given, language) &&
        !isOfOtherReading(call, now, own);
    // another word with another meaning: that in the other language comes from the dictionary
    const bool servesBoth = isNew && (isOther || (own == translation && !isTranslation));
    if (isNew) own = given;
    if (servesBoth) translation = own;
    else if (isCorrected)
        translation = correctedTranslation(translation, own, other,
            meaningsOf(call, before["dictionaryEntryId"]),
            meaningsOf(call, now["dictionaryEntryId"]));
    Json meanings = {{"meaning", isKorean ? translation : own}, {"meaningKo", nullptr}};
    if (translation != own) meanings["meaningKo"] = isKorean ? own : translation;
    return meanings;
}

}  // namespace dev
