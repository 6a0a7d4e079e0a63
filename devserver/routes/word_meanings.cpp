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

/// Whether the text has one of these meanings, as "market (economy)" has that of "fair, market".
static bool hasMeaningOf(const std::string &meanings, const std::string &text) {
    static const QRegularExpression comma("\\s*[,;]\\s*"), marks("[^\\p{L}\\p{N}]+");
    const auto plain = [](const QString &each) {
        return ' ' + QString(each.toLower()).replace(marks, " ").trimmed() + ' ';
    };
    const QString written = plain(QString::fromStdString(text));
    return std::ranges::any_of(QString::fromStdString(meanings).split(comma, Qt::SkipEmptyParts),
        [&](const QString &each) { return written.contains(plain(each)); });
}

Json changedMeanings(const Call &call) {
    const auto shownIn = [&](const char *locale) -> std::string {
        return wordOf(call.with({{"locale", locale}}), call.values["id"])["meaning"];
    };
    std::string english = shownIn("en"), korean = shownIn("ko");
    const std::string given = call.text("meaning"), locale = call.text("locale");
    std::string &own = locale == "ko" ? korean : english;
    const bool isNew = !given.empty() && given != own;
    const bool isCorrected = call.has(R"(
        select 1 from words where id = :id and (coalesce(:term, term), coalesce(:reading, reading)) <> (term, reading))");
    if (!isNew && !isCorrected) return {{"meaning", nullptr}};
    const bool isOther = isCorrected && !hasMeaningOf(own, given);
    const bool isTranslation = isForeign(own, locale) && !isForeign(given, locale);
    // another word with another meaning: that in the other language comes from the dictionary
    if (isNew && (isOther || (english == korean && !isTranslation))) english = korean = given;
    else if (isNew) own = given;
    Json meanings = {{"meaning", english}, {"meaningKo", nullptr}};
    if (korean != english) meanings["meaningKo"] = korean;
    return meanings;
}

}  // namespace dev
