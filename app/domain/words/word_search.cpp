/*
 * Decides which words fit a search and in what order. The constructor prepares the query once, as
 * search key, reading, sound and possible base forms, and rates the dictionary entries by it.
 * `inOrder` then drops words that don't match, if asked to, and groups the others by rank, where a
 * lower number is better.
 */
#include "word_search.h"
#include "core/japanese.h"
#include "domain/scan/deinflection.h"
#include "domain/text/romaji_kana.h"

/// How well a meaning fits: 0 if the text is all of it, then 1 if it's a word, 2 if it begins one,
/// and 3 otherwise. "house" is 家, but also a part of "coffee house" and of "housewife".
static int fit(const QString &meaning, const QString &text) {
    const auto endsBefore = [](QStringView before) {
        return before.isEmpty() || QStringView(u",;/·)").contains(before.back());
    };
    const auto beginsAfter = [](QStringView after) {
        return after.isEmpty() || QStringView(u",;/·(").contains(after.front());
    };
    int best = 3;
    // Looks at each occurrence, since a later one may fit better, and stops at 0, the best there
    // is.
    for (qsizetype at = -1; best && (at = meaning.indexOf(text, at + 1)) >= 0;) {
        QStringView before = QStringView(meaning).first(at),
                    after = QStringView(meaning).sliced(at + text.size());
        // An opening bracket without a closing one after it means that the text is inside a
        // remark, which doesn't count.
        const bool isRemark = before.lastIndexOf(u'(') > before.lastIndexOf(u')');
        if (isRemark || (!before.isEmpty() && before.back().isLetterOrNumber())) continue;
        best = std::min(best, after.isEmpty() || !after.front().isLetterOrNumber() ? 1 : 2);
        before = before.trimmed();
        // Verbs are listed with "to": in "to eat, to consume", "eat" is a whole meaning.
        if (before.endsWith(u"to")) before = before.chopped(2).trimmed();
        if (endsBefore(before) && beginsAfter(after.trimmed())) best = 0;
    }
    return best;
}

QList<WordResponse> inAlphabeticalOrder(const QList<WordResponse> &words) {
    std::vector<std::tuple<QString, QString, const WordResponse *>> keys;
    for (const WordResponse &word : words)
        keys.emplace_back(orderKey(word.reading), word.id, &word);
    // Equal readings are ordered by id, so the result doesn't depend on the order of the input.
    std::ranges::sort(keys);
    QList<WordResponse> sorted;
    for (const auto &[key, id, word] : keys) sorted += *word;
    return sorted;
}

// Members are initialised in the order of their declaration, and `sound_` needs `reading_` before
// it.
WordSearch::WordSearch(const QString &query, const QList<DictionaryResult> &meant)
    : query_(searchKey(query)),
      reading_(searchKey(soughtReading(query))),
      sound_(soundKey(reading_)),
      forms_(possibleBaseForms(query)) {
    for (const DictionaryResult &entry : meant) {
        QStringList meanings;
        for (const DictionarySense &sense : entry.senses)
            meanings += sense.englishDefinitions + sense.koreanDefinitions.value_or(QStringList());
        // The commas matter: `fit` takes them as the borders between meanings.
        fits_[entry.id.value_or("")] = fit(searchKey(meanings.join(", ")), query_);
    }
}

bool WordSearch::matches(const WordResponse &word) const {
    const QStringList texts = QStringList{word.term, word.reading, word.meaning} + word.tags;
    if (searchKey(texts.join('\n')).contains(query_) || forms_.contains(word.term)) return true;
    const QString reading = searchKey(word.reading);
    // A part of the reading is enough if it is spelled alike, but the sound has to agree as a
    // whole.
    return reading.contains(reading_) || soundKey(reading) == sound_;
}

/// Words that only sound alike, and those with the text in their reading, don't displace what it
/// means: ほうせ is also a part of 宝石.
int WordSearch::rankOf(const WordResponse &word) const {
    const QString reading = searchKey(word.reading);
    if (reading == query_ || reading == reading_ || forms_.contains(word.term)) return 0;
    // The better of the shown meaning and the dictionary's counts. Words whose entry wasn't found
    // there get 3, the worst.
    const int meant =
        std::min(fit(searchKey(word.meaning), query_), fits_.value(word.dictionaryEntryId, 3));
    if (meant == 0) return 1;
    if (std::ranges::any_of(
            word.tags, [this](const QString &tag) { return searchKey(tag) == query_; }))
        return 2;
    // `meant` is 1 to 3 here, so these ranks are 4 to 6, behind words that sound alike.
    return soundKey(reading) == sound_ ? 3 : meant + 3;
}

QList<WordResponse> WordSearch::inOrder(const QList<WordResponse> &words, bool onlyMatching) const {
    // The map runs through the ranks in ascending order, and each list keeps the order of `words`.
    // The pointers stay valid because `words` outlives them.
    std::map<int, std::vector<const WordResponse *>> ranks;
    for (const WordResponse &word : words)
        if (!onlyMatching || matches(word)) ranks[rankOf(word)].push_back(&word);
    QList<WordResponse> sorted;
    sorted.reserve(words.size());
    for (const auto &[rank, same] : ranks)
        for (const WordResponse *word : same) sorted += *word;
    return sorted;
}
