#include "find_words.h"
#include "core/japanese.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/word_repository.h"
#include "domain/text/romaji_kana.h"

bool isSearchedByServer(const QString &query) {
    return query.size() > 1 || (query.size() == 1 && query[0].script() != QChar::Script_Latin);
}

/// After years of study, the newest words are rare ones.
static QList<WordResponse> easiestFirst(const QList<WordResponse> &words) {
    std::map<int, QList<WordResponse>, std::greater<>> levels;
    for (const WordResponse &word : words) levels[word.jlptLevel.value_or(0)] += word;
    QList<WordResponse> sorted;
    for (const auto &[level, same] : levels) sorted += same;
    return sorted;
}

/// What the dictionary has for a text, if it answers.
static Task<QList<DictionaryResult>> entriesFor(QObject &, QueltaApiClient &api, QString query) {
    try {
        co_return (co_await DictionaryRepository(api).lookup(query)).data;
    } catch (const std::exception &) { co_return {}; }
}

/// Letters may be the reading of a word or a part of its meaning: "onna" is 女, but also in
/// "questionnaire". The server also finds words by their meaning in the other language.
Task<QList<WordResponse>> findWords(
    WordRepository &words, QueltaApiClient &api, QString query, WordSort::Value sort) {
    const QString reading = soughtReading(query);
    const auto meant = words.search(query);
    QList<WordResponse> found;
    if (reading != query && std::ranges::all_of(reading, isJapanese))
        found = (co_await words.search(reading)).words;
    QSet<QString> ids;
    for (const WordResponse &word : std::as_const(found)) ids += word.id;
    for (const WordResponse &word : (co_await meant).words)
        if (!ids.contains(word.id)) found += word;
    found = sort == WordSort::Alphabetical ? inAlphabeticalOrder(found) : easiestFirst(found);
    const bool areShown = WordSearch(query).matching(found).size() == found.size();
    const auto meanings =
        areShown ? QList<DictionaryResult>() : co_await entriesFor(words, api, query);
    co_return WordSearch(query, meanings).ranked(found);
}
