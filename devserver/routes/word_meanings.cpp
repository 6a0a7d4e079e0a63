#include "devserver/routes/word_meanings.h"
#include "devserver/routes/dictionary.h"
#include "devserver/routes/words.h"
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
    static const QRegularExpression hangul("\\p{Hangul}"), latin("\\p{Latin}");
    const QString letters = QString::fromStdString(text);
    const bool isKorean = letters.contains(hangul);
    return locale == "ko" ? !isKorean && letters.contains(latin) : isKorean;
}

/// Whether the text is the first of these meanings, or several from the first one on.
static bool isFirstOf(const std::string &all, const std::string &text) {
    return (all + ", ").starts_with(text + ", ");
}

void translate(const Call &call, Json &word) {
    const std::string locale = call.text("locale"), written = word["meaning"];
    if (!isForeign(written, locale)) return;
    const Json known = meaningsOf(call, word["dictionaryEntryId"]);
    if (known.is_null() || known[locale].is_null()) return;
    const std::string translated = known[locale];
    const bool isTaken = isFirstOf(known["firstSense"], written) ||
        (!known["ko"].is_null() && isFirstOf(known["ko"], written));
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

/// What becomes of the translation when the learner's own language has the text `own`: one that was
/// taken from the dictionary follows what that has now.
static std::string changedTranslation(const std::string &translation, const std::string &own,
    const std::string &language, const Json &formerlyKnown, const Json &known) {
    if (formerlyKnown.is_null() || known.is_null()) return translation;
    const std::string other = language == "ko" ? "en" : "ko";
    const auto text = [](const Json &meaning) {
        return meaning.is_null() ? "" : std::string(meaning);
    };
    if (!isFirstOf(text(formerlyKnown[other]), translation)) return translation;
    if (!shareMeaning(text(known[language]) + ", " + text(known["firstSense"]), own)) return own;
    return known == formerlyKnown || known[other].is_null() ? translation : text(known[other]);
}

Json changedMeanings(const Call &call, const Json &former) {
    const bool isKorean = call.text("locale") == "ko";
    const std::string language = isKorean ? "ko" : "en", given = call.text("meaning");
    const Json &before = former[language], now = wordOf(call, call.values["id"]);
    std::string own = before["meaning"], translation = former[isKorean ? "en" : "ko"]["meaning"];
    const bool isNew = !given.empty() && given != own;
    const bool isCorrected = now["term"] != before["term"] || now["reading"] != before["reading"];
    if (!isNew && !isCorrected) return {{"meaning", nullptr}};
    const bool isOther = isCorrected && !shareMeaning(own, given);
    const bool isTranslation = isForeign(own, language) && !isForeign(given, language);
    // another word with another meaning: that in the other language comes from the dictionary
    const bool servesBoth = isNew && (isOther || (own == translation && !isTranslation));
    if (isNew) own = given;
    translation = servesBoth ? own
                             : changedTranslation(translation, own, language,
                                   meaningsOf(call, before["dictionaryEntryId"]),
                                   meaningsOf(call, now["dictionaryEntryId"]));
    Json meanings = {{"meaning", isKorean ? translation : own}, {"meaningKo", nullptr}};
    if (translation != own) meanings["meaningKo"] = isKorean ? own : translation;
    return meanings;
}

}  // namespace dev
