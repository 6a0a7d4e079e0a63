#pragma once
#include "core/date_time.h"
#include "shuffle.h"

/// How much longer than planned a word has waited: 0.8 before its time, up to 1.5 after a week.
double overdueFactor(const DateTime &nextReview, Moment now);

/// Chooses cards that are due, in random order. Those that have waited long are more likely to be
/// among them.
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

/// The cards of a day: those that are due, then new ones, of which at least `reserved` have a
/// place.
template <class Card>
QList<Card> mixCards(
    const QList<Card> &due, const QList<Card> &fresh, qsizetype count, qsizetype reserved) {
    const qsizetype added = std::min(std::max(reserved, count - due.size()), fresh.size());
    return due.first(std::clamp<qsizetype>(count - added, 0, due.size())) + fresh.first(added);
}

/// Chooses words at random.
template <class Word>
QList<Word> selectPracticeWords(QList<Word> words, qsizetype count, QRandomGenerator &random) {
    return shuffleInPlace(words, random).first(std::clamp<qsizetype>(count, 0, words.size()));
}
