#include "listen_cards.h"
#include "config/settings.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/scoped_word_pool.h"
#include "domain/quiz/word_choice.h"
#include "session.h"

Task<QList<ListenCard>> randomListenCards(QObject &owner, Session &session, PracticeScope scope) {
    auto &random = *QRandomGenerator::global();
    const int count = session.settings.listen.sessionWordCount.value();
    const auto pool = co_await loadWordsToChoose(owner, scope, count,
        session.service<WordRepository>(), session.service<WordbookRepository>());
    const auto words = selectPracticeWords(pool, count, random);
    const auto examples =
        co_await session.service<QuizRepository>().examplesByEntry(entriesOf(words));
    QList<ListenCard> cards;
    for (const WordResponse &word : words) {
        const auto sentences = examples.value(word.dictionaryEntryId);
        cards += {word,
            sentences.isEmpty() ? std::nullopt
                                : std::optional(sentences[random.bounded(sentences.size())])};
    }
    co_return cards;
}

Task<QList<ListenCard>> replayedListenCards(QObject &, Session &session, ListenReplay replay) {
    QStringList entries;
    for (const ListenCard &card : replay.cards) entries += card.word.dictionaryEntryId;
    const auto examples = co_await session.service<QuizRepository>().examplesByEntry(entries);
    for (ListenCard &card : replay.cards) {
        const auto sentences = examples.value(card.word.dictionaryEntryId);
        const auto first = std::ranges::find_if(sentences,
            [](const ExampleSentence &each) { return !each.sentence.trimmed().isEmpty(); });
        if (first != sentences.end()) card.example = *first;
    }
    co_return replay.cards;
}
