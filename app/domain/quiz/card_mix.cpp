/*
 * Splits a quiz into kinds of cards by percentage, in whole cards that add up to the count, then
 * shuffles them.
 */
#include "card_mix.h"
#include "shuffle.h"

QList<QuizCardKind> allocateCardKinds(int count, CardShares shares, QRandomGenerator &random) {
    struct Part {
        QuizCardKind kind;
        int share;
        qint64 rest = 0;
    };
    const int example = std::clamp(shares.example, 0, 100),
              writing = std::clamp(shares.writing, 0, 100);
    // Shares of 80 and 50 leave no word cards and a total of 130, so dividing by it still fits the
    // count.
    const int word = std::max(100 - example - writing, 0), total = word + example + writing;

    QList<QuizCardKind> kinds;
    if (count < 1) return kinds;
    QList<Part> parts{{QuizCardKind::Word, word}, {QuizCardKind::Example, example},
        {QuizCardKind::Writing, writing}};
    parts.removeIf([](const Part &part) { return part.share == 0; });
    for (Part &part : parts) {
        // For 10 cards at 75 and 25 percent this gives 7 and 2, each with a rest of 50, so chance
        // decides the last card.
        kinds.insert(kinds.size(), qint64(count) * part.share / total, part.kind);
        part.rest = qint64(count) * part.share % total;
    }
    // Largest remainder method. Ties are broken randomly.
    shuffleInPlace(parts, random);
    std::ranges::sort(parts, std::greater(), &Part::rest);
    // Fewer cards are missing than there are parts, since each rest is below the total.
    for (int i = 0; kinds.size() < count; ++i) kinds += parts[i].kind;
    return shuffleInPlace(kinds, random);
}

QMap<QuizCardKind, int> previewCardMix(int count, CardShares shares) {
    QRandomGenerator random(0);
    QMap<QuizCardKind, int> mix;
    for (const QuizCardKind kind : allocateCardKinds(count, shares, random)) ++mix[kind];
    return mix;
}
