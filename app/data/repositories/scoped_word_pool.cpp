/*
 * Gathers words for practice, from all active words or, if the scope has a wordbook ID, from that
 * wordbook. One loader collects the whole wordbook page by page, the other only a random sample of
 * its pages.
 */
#include "scoped_word_pool.h"
#include "data/api/word.h"
#include <QRandomGenerator>

Task<QList<WordResponse>> loadScopedWordPool(
    QObject &, PracticeScope scope, WordRepository &words, WordbookRepository &wordbooks) {
    if (scope.wordbookId.isEmpty()) co_return (co_await words.allActive()).words;
    QList<WordResponse> pool;
    std::optional<int> limit;  // after the first page, all others at once
    for (;;) {
        const WordListResponse page =
            co_await wordbooks.words(scope.wordbookId, limit, int(pool.size()));
        pool += page.words;
        // The empty page ends the loop if words vanish meanwhile and the total is never reached.
        if (page.words.isEmpty() || pool.size() >= page.totalCount) co_return pool;
        // After 50 of 120 words, the next request has limit 70 and offset 50.
        limit = page.totalCount - int(pool.size());
    }
}

Task<QList<WordResponse>> loadWordsToChoose(QObject &, PracticeScope scope, int count,
    WordRepository &words, WordbookRepository &wordbooks) {
    if (scope.wordbookId.isEmpty())
        co_return (co_await words.random(count, WordListScope::Active)).words;
    const int length = std::max(count, 200);
    const int total = (co_await wordbooks.get(scope.wordbookId)).wordCount;
    QList<int> all, places;
    for (int place = 0; place < total; place += length) all += place;
    // Picks up to three different pages: of 1000 words with length 200, three of the places 0,
    // 200, 400, 600 and 800. An empty wordbook has no places and gives an empty pool.
    std::ranges::sample(all, std::back_inserter(places), 3, *QRandomGenerator::global());
    std::vector<Task<WordListResponse>> pages;
    for (const int place : places)
        pages.push_back(wordbooks.words(scope.wordbookId, length, place));
    QList<WordResponse> pool;
    for (const auto &page : pages) pool += (co_await page).words;
    co_return pool;
}

QStringList entriesOf(const QList<WordResponse> &words) {
    QStringList entries;
    for (const WordResponse &word : words) entries += word.dictionaryEntryId;
    return entries;
}
