/*
 * Turns extracted words into a ranked preview and tells which of them are doubtful. rerankWords
 * first drops repeated keys, then checks each word against all that remain, and sorts those that
 * pass by their score. Owned words skip these checks, but not the removal of repeated keys.
 */
#include "preview_ranking.h"
#include "core/japanese.h"
#include <QSet>
#include <map>

static bool isOnly(bool (*kind)(QChar), const QString &term) {
    return std::ranges::all_of(term, kind);
}

static QList<ExtractedWord> dedupExtractedWords(const QList<ExtractedWord> &words) {
    // The empty key counts as known, so words without a key are dropped.
    QSet<QString> known{""};
    QList<ExtractedWord> kept;
    for (const ExtractedWord &word : words) {
        if (known.contains(word.key)) continue;
        known += word.key;
        kept += word;
    }
    return kept;
}

/// Whether a short term is probably a fragment of a longer word. Exact matches in the dictionary
/// aren't, and neither is what the text has in kana, as 車 for くるま beside じてんしゃ.
static bool shouldSuppressAsFragment(const ExtractedWord &word, const QList<ExtractedWord> &words) {
    const QString &term = word.term;
    if (word.matchSource == MatchSource::Exact || word.matchSource == MatchSource::Reading)
        return false;
    // Kana may have up to three letters, but a term with kanji only one: 車 is tiny, 電車 isn't.
    const bool tiny = term.size() == 1 ||
        (term.size() <= 3 && (isOnly(isHiragana, term) || isOnly(isKatakana, term)));
    return tiny && std::ranges::any_of(words, [&](const ExtractedWord &other) {
        return other.term.size() > term.size() && other.term.contains(term);
    });
}

static bool passesPreviewHeuristic(const ExtractedWord &word) {
    const bool explained = !word.meaning.isEmpty() && !word.reading.isEmpty();
    const bool isRead = word.matchSource == MatchSource::Reading;  // わに is ワニ
    // Unless it matched exactly, short katakana needs a meaning, a reading and a `jlpt` value.
    // With fewer than four letters, it must also have matched by its reading.
    if (word.matchSource != MatchSource::Exact && isOnly(isKatakana, word.term) &&
        word.term.size() <= 4)
        return explained && (isRead || word.term.size() == 4) && word.jlpt;
    return explained || word.term.size() != 1 || !isKanji(word.term[0]);
}

static double scorePreviewWord(const ExtractedWord &word) {
    // 食べる with a meaning, a reading and a `jlpt` value has 12 + 4 + 3 + 2 + 0.6 = 21.6. Length
    // adds at most 1.6, less than any other part.
    double score = word.meaning.isEmpty() ? 4 : 12;
    if (!word.reading.isEmpty()) score += 4;
    if (hasKanji(word.term)) score += 3;
    if (word.jlpt) score += 2;
    return score + 0.2 * double(std::min<qsizetype>(word.term.size(), 8));
}

QList<ExtractedWord> rerankWords(const QList<ExtractedWord> &words) {
    const auto all = dedupExtractedWords(words);
    // keeps the order of equal elements
    std::multimap<double, ExtractedWord, std::greater<>> ranked;
    for (const ExtractedWord &word : all) {
        // Other scores are at least 4, so this puts owned words last, in the order they came.
        if (word.owned) ranked.emplace(-1000, word);
        else if (!shouldSuppressAsFragment(word, all) && passesPreviewHeuristic(word))
            ranked.emplace(scorePreviewWord(word), word);
    }
    QList<ExtractedWord> best;
    for (const auto &[score, word] : ranked) best += word;
    return best;
}

bool isGuess(const ExtractedWord &word) {
    const bool isRare = !word.jlpt, isLetter = word.term.size() == 1;
    // Two of the three signs are enough: a single letter without `jlpt` has 1 + 1 + 0 = 2. A
    // confirmed word is exempt from them, but not from its own `isGuess`.
    return word.isGuess || (!word.isConfirmed && isRare + isLetter + word.isContradicted > 1);
}

QList<ExtractedWord> dropUnresolved(QList<ExtractedWord> words) {
    words.removeIf([](const ExtractedWord &word) { return !word.entryId && !word.owned; });
    return words;
}
