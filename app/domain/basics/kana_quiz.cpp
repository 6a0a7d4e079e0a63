#include "kana_quiz.h"
#include "domain/quiz/shuffle.h"

constexpr int length = 20;

std::optional<KanaQuizScope> kanaQuizScopeFromParam(const QString &text) {
    if (text == "confusables") return KanaQuizScope::confusables;
    if (const auto script = kanaScriptFromParam(text))
        return script == KanaScript::hiragana ? KanaQuizScope::hiragana : KanaQuizScope::katakana;
    return {};
}

static QList<Kana> poolOf(KanaQuizScope scope) {
    if (scope == KanaQuizScope::confusables) return confusableKana();
    return KanaTable::of(
        scope == KanaQuizScope::hiragana ? KanaScript::hiragana : KanaScript::katakana)
        .all();
}

static QList<Kana> neighboursOf(const Kana &kana) {
    QList<Kana> row;
    for (const auto script : {KanaScript::hiragana, KanaScript::katakana})
        for (const KanaTable &table = KanaTable::of(script);
            const KanaGrid &grid : {table.seion, table.dakuten, table.youon, table.extensions})
            row += grid.neighbours(kana);
    return row;
}

/// Wrong choices are similar-looking kana first, then neighbours in the chart, then random ones.
static QList<Kana> choicesFor(const Kana &kana, const QList<Kana> &pool, QRandomGenerator &random) {
    QList<Kana> neighbours = neighboursOf(kana), others = pool, choices{kana};
    shuffleInPlace(neighbours, random);
    shuffleInPlace(others, random);
    for (const Kana &next : confusablePartners(kana) + neighbours + others) {
        const bool alike = std::ranges::any_of(choices, [&](const Kana &each) {
            return each.romaji == next.romaji || each.hangul == next.hangul;
        });
        if (!alike && choices.size() < 4) choices += next;
    }
    return shuffleInPlace(choices, random);
}

QList<KanaQuestion> buildKanaQuiz(KanaQuizScope scope, QRandomGenerator &random) {
    const QList<Kana> pool = poolOf(scope);
    QList<Kana> order = pool;
    shuffleInPlace(order, random);
    QList<KanaQuestion> questions;
    for (int i = 0; i < length; ++i) {
        const Kana &kana = order[i % order.size()];
        questions.append(
            {.kana = kana, .asksReading = i % 2 == 0, .choices = choicesFor(kana, pool, random)});
    }
    return questions;
}

QList<KanaQuestion> buildRomajiInputQuiz(QRandomGenerator &random) {
    // kana whose input differs from their romanization
    static const QHash<QString, QString> typedOtherwise{{"ぢ", "di"}, {"づ", "du"}};
    QList<Kana> order = KanaTable::of(KanaScript::hiragana).all();
    shuffleInPlace(order, random);
    QList<KanaQuestion> questions;
    for (const Kana &kana : order.first(length))
        questions.append({.kana = kana, .keys = typedOtherwise.value(kana.text, kana.romaji)});
    return questions;
}
