#pragma once
#include "domain/study/study_progress.h"
#include "shuffle.h"

/// How much longer than planned a word has waited: 0.8 before its time, up to 1.5 after a week.
double overdueFactor(const StudyProgress &progress, Moment now);

/// Chooses words that are due, in random order. Words that have waited long are more likely to be among them.
template <class WordWithProgress>
QList<WordWithProgress> selectDueWords(const QList<WordWithProgress> &words, qsizetype count, Moment now, QRandomGenerator &random) {
    QList<std::pair<double, qsizetype>> scores;
    for (const auto &word : words) {
        const double chance = 0.85 + 0.3 * random.generateDouble();
        scores.emplace_back(overdueFactor(word.progress, now) * chance, scores.size());
    }
    std::ranges::sort(scores, std::greater());
    QList<WordWithProgress> chosen;
    for (const auto &[score, place] : scores.first(std::clamp<qsizetype>(count, 0, words.size()))) chosen += words[place];
    return shuffleInPlace(chosen, random);
}

/// Chooses words at random.
template <class Word>
QList<Word> selectPracticeWords(QList<Word> words, qsizetype count, QRandomGenerator &random) {
    return shuffleInPlace(words, random).first(std::clamp<qsizetype>(count, 0, words.size()));
}
