/*
 * Looks up the senses stored for a word and picks among them by a hint. For this, the kind of word
 * is first taken out of the hint, then the rest is cut into bare words, and each sense is scored
 * by its meaning and its dictionary line. What a hint adds to a question is found with the same
 * bare words, so plurals and Korean particles make no difference there either.
 */
#include "devserver/providers/senses.h"
#include "devserver/providers/any_case.h"
#include "devserver/text/korean.h"

namespace dev {

std::vector<Json> sensesOf(const Call &call, const QString &asked) {
    return call.with({{"asked", asked.toStdString()}}).rows(R"(
        select iif(instr(s.term, '/'), substr(s.term, 1, instr(s.term, '/') - 1), s.term) as term,
            e.term as spelling, e.reading, sense as meaning, line
        from dictionary.senses s join dictionary.entries e on e.rowid = entry where asked = :asked order by s.rowid)");
}

/// Takes out of a hint what kind of word it asks for, as the dictionary marks it.
static QRegularExpression takeKind(QString &hint) {
    static const std::pair<QRegularExpression, QRegularExpression> kinds[]{
        {anyCase("\\badjective\\b|형용사"), QRegularExpression("/\\((\\S+,)*adj-(i|na)")},
        {anyCase("\\bnoun\\b|(?<!대)명사"), QRegularExpression("/\\((\\S+,)*n[,)]")},
        {anyCase("\\bverb\\b|동사"), QRegularExpression("/\\((\\S+,)*v[1-5sk]")}};
    for (const auto &[named, marked] : kinds)
        if (hint.contains(named)) {
            hint.remove(named);
            return marked;
        }
    return {};
}

/// Its words without those that say nothing, in the form that they share with others: car for cars,
/// and 물 for 물이.
static QStringList wordsIn(const QString &text) {
    static const QRegularExpression between("[^\\p{L}]+"),
        little = anyCase(
            "^(an?|the|how|do|to|of|or|and|as|in|on|it|is|are|one|that|which|what|you|your|i|my|"
            "me|with|for|by|at|not|no|like|mean|meant|word|thing|something|것|거|게|뜻|때)$"),
        ending("(?<=[^s])s$|(?<=[가-힣])(이?요|에서|은|는|이|가|을|를|의|에|로|할)$");
    QStringList words;
    for (const QString &word : text.toLower().split(between, Qt::SkipEmptyParts))
        if (!word.contains(little)) words += QString(word).remove(ending);
    return words;
}

// Comes out in lower case and without endings, and empty if the hint only repeats the question.
QString clueIn(const QString &hint, const QString &question) {
    const QStringList known = wordsIn(question);
    QStringList words = wordsIn(hint);
    words.removeIf([&](const QString &word) { return known.contains(word); });
    return words.join(' ');
}

/// Whether a word is among others, or a form of a Korean verb there: 탔어요 of 타다 or 타는.
static bool isAmong(const QStringList &words, const QString &word) {
    if (words.contains(word)) return true;
    if (!hasHangul(word)) return false;
    // The stem is tried as well, since wordsIn has already cut 타는 to 타, which 타다 equals only
    // without its 다.
    return std::ranges::any_of(koreanForms(word.toStdString()), [&](const Json &form) {
        const auto verb = QString::fromStdString(form["meaning"]);
        return verb.endsWith("다") && (words.contains(verb) || words.contains(verb.chopped(1)));
    });
}

std::vector<Json> meantBy(QString hint, const std::vector<Json> &senses) {
    const QRegularExpression kind = takeKind(hint);
    const QStringList named = wordsIn(hint);
    std::vector<Json> meant;
    // A sense needs at least 1 point, so a hint that fits nothing gives an empty list.
    qsizetype most = 1;
    for (const Json &sense : senses) {
        const QString line = QString::fromStdString(sense["line"]);
        const QStringList told = wordsIn(QString::fromStdString(sense["meaning"])),
                          also = wordsIn(line);
        // An empty pattern matches every line, so a hint that names no kind must not be tried.
        qsizetype fits = !kind.pattern().isEmpty() && line.contains(kind);
        // For "a lamp", a sense with lamp in both meaning and line gets 3 + 1 = 4 and ousts those
        // with 1 for the line alone. Equal scores stay together, in the order given.
        for (const QString &word : named) fits += 3 * isAmong(told, word) + also.contains(word);
        if (fits > most) meant.clear();
        most = std::max(most, fits);
        if (fits == most) meant.push_back(sense);
    }
    return meant;
}

}  // namespace dev
