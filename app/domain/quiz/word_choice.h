#pragma once
#include "core/date_time.h"
#include "shuffle.h"

/// Weight by delay: 0.8 before the due date, up to 1.5 after a week.
double overdueFactor(const DateTime &nextReview, Moment now);

/// Selects due cards in random order, preferring those that are long overdue.
template <class Card>
QList<Card> selectDueWords(
    const QList<Card> &cards, qsizetype count, Moment now, QRandomGenerator &random) {
    QList<std::pair<double, qsizetype>> scores;
    for (const Card &card : cards) {
        const double chance = 0.85 + 0.3 * random.generateDouble();
        scores.emplace_back(overdueFactor(card.progress.nextReview, now) * chance, scores.size());
    }
    std::ranges::sort(scores, std::greater());
    QList<Card> chosen;
    for (const auto &[score, place] : scores.first(std::clamp<qsizetype>(count, 0, cards.size())))
        chosen += cards[place];
    return shuffleInPlace(chosen, random);
}

/// Combines due cards and new ones. New cards have at least `reserved` places.
template <class Card>
QList<Card> mixCards(
    const QList<Card> &due, const QList<Card> &fresh, qsizetype count, qsizetype reserved) {
    const qsizetype added = std::min(std::max(reserved, count - due.size()), fresh.size());
    return due.first(std::clamp<qsizetype>(count - added, 0, due.size())) + fresh.first(added);
}

/// Whether one of the words is written like this one but read differently, as 人気: にんき or
/// ひとけ. Only the reading tells their cards apart.
template <class Item, class WordOf = std::identity>
bool hasTwin(const auto &word, const QList<Item> &items, WordOf wordOf = {}) {
    return std::ranges::any_of(items, [&](const Item &item) {
        const auto &other = std::invoke(wordOf, item);
        return other.term == word.term && other.reading != word.reading;
    });
}

/// Chooses words at random.
template <class Word>
QList<Word> selectPracticeWords(QList<Word> words, qsizetype count, QRandomGenerator &random) {
    return shuffleInPlace(words, random).first(std::clamp<qsizetype>(count, 0, words.size()));
}
