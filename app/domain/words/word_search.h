#pragma once
#include "data/api/dictionary_api.h"
#include "data/api/word.h"

QList<WordResponse> inAlphabeticalOrder(const QList<WordResponse> &words);

/// A search in any list of words: by term, reading, meaning and tags. Romaji is read as well, also
/// without long vowels, and inflected words are found.
class WordSearch {
public:
    /// `meant` are the dictionary's entries for the text. They tell how well it fits a meaning that
    /// isn't shown: who uses Korean may search in English.
    explicit WordSearch(const QString &query, const QList<DictionaryResult> &meant = {});
    /// The words that match, best first.
    QList<WordResponse> matching(const QList<WordResponse> &words) const {
        return query_.isEmpty() ? words : inOrder(words, true);
    }
    /// All these words, best first. The server finds others too, such as by their notes.
    QList<WordResponse> ranked(const QList<WordResponse> &words) const {
        return inOrder(words, false);
    }

private:
    /// Those that match alike keep their order.
    QList<WordResponse> inOrder(const QList<WordResponse> &words, bool onlyMatching) const;
    bool matches(const WordResponse &word) const;
    int rankOf(const WordResponse &word) const;

    const QString query_, reading_, sound_;
    const QStringList forms_;
    QHash<QString, int> fits_;  // by dictionary entry
};
