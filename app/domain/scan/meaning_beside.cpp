/*
 * Looks for the translation printed around an item, given a string that may hold several rows and
 * the item's offsets in it. The item's own row is tried first; only if it has no words do the rows
 * below and above count. Romaji and Hangul that merely spell the item's reading are blanked out
 * before that choice. The texts found this way are then split into meanings, joined, or matched
 * with dictionary entries. The check for a contradicting translation works apart from this, on the
 * unblanked row.
 */
#include "meaning_beside.h"
#include "core/japanese.h"
#include "domain/text/hangul_reading.h"
#include "domain/text/romaji_kana.h"
#include "entry_by_meaning.h"
#include "entry_texts.h"
#include <QRegularExpression>

QString withoutRomaji(QString text, const TermSpan &item) {
    static const QRegularExpression word("[A-Za-z]+");
    // Spaces of the same length replace each match, so the offsets of later matches still fit the
    // changed text.
    for (const auto &match : word.globalMatch(text))
        if (readingOfRomaji(match.captured().toLower()) == item.term)
            text.replace(match.capturedStart(), match.capturedLength(),
                QString(match.capturedLength(), ' '));
    return text;
}

/// Without the reading of an item in Hangul, as in そば (소바) 메밀국수.
static QString withoutHangulReading(QString text, const TermSpan &item) {
    static const QRegularExpression word("[가-힣]+");
    for (const auto &match : word.globalMatch(text))
        if (isHangulReading(match.captured(), item.term))
            text.replace(match.capturedStart(), match.capturedLength(),
                QString(match.capturedLength(), ' '));
    return text;
}

/// Whether there are two letters, or one that is no capital, as in Hangul; or "I", unless it is a
/// number.
static bool hasWords(const QString &text) {
    static const QRegularExpression words("\\p{L}{2}|[^\\P{L}A-Z]|\\bI\\b(?![.)])");
    return text.contains(words);
}

/// What stands behind and before an item in its row, if that has words.
static QStringList textsInRow(const TermSpan &item, const QString &line) {
    const QStringList row{withoutRomaji(line.sliced(item.end), item).section('\n', 0, 0),
        withoutRomaji(line.first(item.start), item).section('\n', -1)},
        other{withoutHangulReading(row[0], item), withoutHangulReading(row[1], item)};
    if (hasWords(other.join(' '))) return other;
    // If only the Hangul reading stands there, the row is kept with it, so the item still counts
    // as explained.
    return hasWords(row.join(' ')) ? row : QStringList();
}

bool isExplained(const TermSpan &item, const QString &line) {
    return !textsInRow(item, line).isEmpty();
}

QStringList textsBeside(const TermSpan &item, const QString &line) {
    // Hangul must come before any kana or kanji: うどん 우동 doesn't match, as it begins with another
    // item.
    static const QRegularExpression meaning("^[^ぁ-鿿]*[가-힣]");
    if (const QStringList texts = textsInRow(item, line); !texts.isEmpty()) return texts;
    const QString after = withoutRomaji(line.sliced(item.end), item),
                  before = withoutRomaji(line.first(item.start), item);
    const QString below = after.section('\n', 1, 1), next = after.section('\n', 2, 2);
    // With そば, 소바 and 메밀국수 in three rows, 소바 only repeats the reading, so the third row is taken.
    const bool isReading = hasWords(below) && !hasWords(withoutHangulReading(below, item));
    return {isReading && next.contains(meaning) ? next : below, before.section('\n', -2, -2)};
}

QStringList meaningsBeside(const TermSpan &item, const QString &line) {
    QStringList found;
    for (const QString &beside : textsBeside(item, line))
        for (const Meaning &meaning : meaningsIn(beside)) found += meaning.words;
    return found;
}

QStringList meaningsBeside(const ItemRows &rows, const QStringList &lines) {
    QStringList found;
    for (const TermSpan &item : rows | std::views::join)
        if (!hasKanji(item.term)) found += meaningsBeside(item, lines[item.line]);
    found.removeIf(isSentence);
    return found;
}

QString translationBeside(
    const SegmentedTerm &term, const QList<TermSpan> &places, const QStringList &lines) {
    QStringList found;
    for (TermSpan place : places) {
        if (place.term != term.base) continue;
        // Romaji and Hangul are compared with the reading, so a term in kanji must be replaced by
        // it. The place is a copy, so the caller's list stays as it is.
        place.term = term.reading;
        const QStringList meanings = meaningsBeside(place, lines[place.line]);
        // A single long meaning discards all texts of this place, but other places still count.
        if (std::ranges::none_of(meanings, isSentence))
            found += textsBeside(place, lines[place.line]);
    }
    return found.join(';');
}

// Exactly 24 characters still pass as a meaning.
bool isSentence(const QString &meaning) { return meaning.size() > 24; }

std::optional<DictionaryResult> meantBeside(const TermSpan &item, const QString &line,
    const QList<DictionaryResult> &candidates, const EntriesByItem &entries) {
    // The text behind or below the item comes first, so it wins over the one before or above.
    for (const QString &beside : textsBeside(item, line))
        if (const auto meant = entryByMeaning(beside, candidates, entries)) return meant;
    return std::nullopt;
}

/// Whether a Korean word begins like a meaning: 싫어함 like 싫다, but 오층 not like 오해. A photo
/// may lack the consonant below a syllable: 낮 and 나.
static bool beginsLike(const QString &word, const QString &meaning) {
    // Unicode orders Hangul syllables in blocks of 28 that differ only in the final consonant: 나
    // is 1176 and 낮 1198 after 가, and both give 42.
    const auto withoutFinal = [](QChar syllable) { return (syllable.unicode() - 0xAC00) / 28; };
    // Before 다 one syllable is enough, as the next may change with the ending. Other meanings need
    // two, or one if either word has no more.
    const qsizetype stem = meaning.endsWith("다") ? 1 : 2;
    return std::ranges::equal(word.left(std::min(stem, meaning.size())),
        meaning.left(std::min(stem, word.size())), {}, withoutFinal, withoutFinal);
}

bool isExplainedOtherwise(
    const TermSpan &item, const QString &line, QList<DictionaryResult> entries) {
    static const QRegularExpression separator("[^가-힣]+"), english("[A-Za-z]{3}");
    // The space keeps the words on both sides of the item from merging into one.
    const QString row =
        line.first(item.start).section('\n', -1) + ' ' + line.sliced(item.end).section('\n', 0, 0);
    const QStringList words = row.split(separator, Qt::SkipEmptyParts);
    const auto isSaid = [&](const QString &meaning) {
        return std::ranges::any_of(words, [&](const QString &word) {
            return word.contains(meaning) || beginsLike(word, meaning);
        });
    };
    // Without Hangul, English decides, but only from three letters in a row.
    if (words.isEmpty())
        return !entries.isEmpty() && row.contains(english) && !entryByMeaning(row, entries, {});
    // Only taught words can be contradicted; if none is left, the answer is no. One without Korean
    // definitions counts as not said.
    entries.removeIf(std::not_fn(isTaught));
    return !entries.isEmpty() && std::ranges::none_of(entries, [&](const DictionaryResult &entry) {
        return std::ranges::any_of(
            entry.senses[0].koreanDefinitions.value_or(QStringList()), isSaid);
    });
}
