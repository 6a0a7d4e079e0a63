#include "example_quiz_card.h"
#include "core/japanese.h"
#include "shuffle.h"
#include <QRegularExpression>

QString findMaskTarget(const QString &sentence, QString term) {
    while (!term.isEmpty() && !sentence.contains(term)) {
        const bool inflected = isHiragana(term.back());
        term.chop(1);
        if (!inflected || !std::ranges::any_of(term, isCommonKanji)) return {};
    }
    return term;
}

/// Two words with different terms, or an empty list.
static QList<ExampleChoice> pickDistractors(QList<ExampleChoice> from, QRandomGenerator &random) {
    QList<ExampleChoice> picked;
    for (const ExampleChoice &word : shuffleInPlace(from, random)) {
        if (!picked.isEmpty() && picked[0].term == word.term) continue;
        picked += word;
        if (picked.size() == 2) return picked;
    }
    return {};
}

/// Whether the words have a meaning in common, as 見解 and 意見 do: both would be right.
static bool meanTheSame(const ExampleChoice &one, const ExampleChoice &other) {
    static const QRegularExpression comma("\\s*[,;]\\s*");
    const QStringList meanings = one.meaning.split(comma, Qt::SkipEmptyParts);
    return std::ranges::any_of(other.meaning.split(comma, Qt::SkipEmptyParts),
        [&](const QString &each) { return meanings.contains(each, Qt::CaseInsensitive); });
}

static QList<ExampleChoice> findDistractors(
    const ExampleChoice &answer, QList<ExampleChoice> pool, QRandomGenerator &random) {
    pool.removeIf([&](const ExampleChoice &word) {
        const bool alike =
            answer.semanticCategory && word.semanticCategory == answer.semanticCategory;
        return word.id == answer.id || word.term.isEmpty() || word.term == answer.term || alike ||
            meanTheSame(word, answer);
    });
    QList<ExampleChoice> sameLevel = pool;
    sameLevel.removeIf([&](const ExampleChoice &word) {
        return !answer.jlptLevel || word.jlptLevel != answer.jlptLevel;
    });
    const auto picked = pickDistractors(sameLevel, random);
    return picked.isEmpty() ? pickDistractors(pool, random) : picked;
}

std::optional<ExampleQuizCard> buildExampleCard(const ExampleChoice &answer,
    const QList<ExampleSentence> &examples, const QList<ExampleChoice> &pool,
    QRandomGenerator &random) {
    QList<ExampleSentence> fitting = examples;
    fitting.removeIf([&](const ExampleSentence &example) {
        return findMaskTarget(example.sentence, answer.term).isEmpty();
    });
    if (fitting.isEmpty()) return {};
    const auto distractors = findDistractors(answer, pool, random);
    if (distractors.isEmpty()) return {};

    const ExampleSentence example = fitting[random.bounded(fitting.size())];
    QList<ExampleChoice> choices = QList{answer} + distractors;
    shuffleInPlace(choices, random);
    return ExampleQuizCard{.answer = answer,
        .example = example,
        .distractors = distractors,
        .choices = choices,
        .maskTarget = findMaskTarget(example.sentence, answer.term)};
}
