#include "game_word_order.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"

QList<GameVocabularyRow> orderGameWords(QList<GameVocabularyRow> words, GameWordOrder by,
    bool unregisteredFirst, const QSet<QString> &registered) {
    const auto group = [&](const GameVocabularyRow &word) {
        if (word.state == "missing" || word.state == "failed") return 2;
        return registered.contains(word.id) ? 1 : 0;
    };
    const auto reading = [](const GameVocabularyRow &word) {
        return kataToHira(romajiToKana(word.reading.isEmpty() ? word.term : word.reading));
    };
    using Place = std::tuple<int, QString, qsizetype>;
    std::map<Place, GameVocabularyRow> places;
    for (qsizetype i = 0; i < words.size(); ++i)
        places[{unregisteredFirst ? group(words[i]) : 0,
            by == GameWordOrder::Dictionary ? reading(words[i]) : QString(), i}] = words[i];
    words.clear();
    for (const auto &[place, word] : places) words += word;
    return words;
}
