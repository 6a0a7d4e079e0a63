#include "scoped_word_pool.h"
#include "data/api/word.h"

Task<QList<WordResponse>> loadScopedWordPool(
    QObject &, PracticeScope scope, WordRepository &words, WordbookRepository &wordbooks) {
    if (scope.wordbookId.isEmpty()) co_return (co_await words.allActive()).words;
    QList<WordResponse> pool;
    std::optional<int> limit;  // after the first page, all others at once
    for (;;) {
        const WordListResponse page =
            co_await wordbooks.words(scope.wordbookId, limit, int(pool.size()));
        pool += page.words;
        if (page.words.isEmpty() || pool.size() >= page.totalCount) co_return pool;
        limit = page.totalCount - int(pool.size());
    }
}

Task<QList<WordResponse>> loadWordsToChoose(QObject &owner, PracticeScope scope, int count,
    WordRepository &words, WordbookRepository &wordbooks) {
    if (!scope.wordbookId.isEmpty())
        co_return co_await loadScopedWordPool(owner, scope, words, wordbooks);
    co_return (co_await words.random(count, WordListScope::Active)).words;
}

QStringList entriesOf(const QList<WordResponse> &words) {
    QStringList entries;
    for (const WordResponse &word : words) entries += word.dictionaryEntryId;
    return entries;
}
