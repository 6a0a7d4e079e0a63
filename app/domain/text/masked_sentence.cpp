/*
 * Collects where the word occurs, separately those where it stands alone, and blanks these, or all
 * if there are none.
 */
#include "masked_sentence.h"
#include "core/japanese.h"
#include <QList>
#include <ranges>

/// Whether two neighbouring characters probably belong to the same word.
static bool isJoined(QChar a, QChar b) {
    return (needsReading(a) && needsReading(b)) || (isKatakana(a) && isKatakana(b));
}

QString maskSentence(const QString &sentence, const QString &word) {
    // An empty word would be found at the same place forever.
    if (word.isEmpty()) return sentence;
    QList<qsizetype> all, alone;
    for (qsizetype at = sentence.indexOf(word); at >= 0;) {
        const qsizetype end = at + word.size();
        const bool isPart = (at > 0 && isJoined(sentence[at - 1], sentence[at])) ||
            (end < sentence.size() && isJoined(sentence[end - 1], sentence[end]));
        all += at;
        if (!isPart) alone += at;
        at = sentence.indexOf(word, end);
    }
    QString masked = sentence;
    // From the back, because the blank may differ in length from the word and would shift later
    // positions.
    for (const qsizetype at : std::views::reverse(alone.isEmpty() ? all : alone))
        masked.replace(at, word.size(), "____");
    return masked;
}
