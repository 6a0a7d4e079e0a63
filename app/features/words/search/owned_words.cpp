#include "owned_words.h"
#include "core/japanese.h"
#include "data/api/word.h"
#include "data/repositories/word_repository.h"
#include "session.h"

/// Whether all of the learner's words with this writing are read otherwise.
static Task<bool> isReadOtherwise(Session &session, SpokenTerm word) {
    if (word.reading.isEmpty() || !hasKanji(word.term)) co_return false;
    QStringList readings;
    for (const WordResponse &known :
        (co_await session.service<WordRepository>().search(word.term)).words)
        if (known.userId == session.userId && known.term == word.term)
            readings += searchKey(known.reading);
    co_return !readings.isEmpty() && !readings.contains(searchKey(word.reading));
}

Task<QSet<SpokenTerm>> ownedAmong(Session &session, QList<SpokenTerm> words) {
    QStringList terms;
    for (const SpokenTerm &word : words)
        if (!word.term.isEmpty()) terms += word.term;
    if (terms.isEmpty()) co_return {};
    const auto existing = co_await session.service<WordRepository>().existingTerms(terms);
    words.removeIf([&](const SpokenTerm &word) { return !existing.contains(word.term); });
    std::vector<Task<bool>> others;  // in parallel
    for (const SpokenTerm &word : words) others.push_back(isReadOtherwise(session, word));
    QSet<SpokenTerm> owned;
    for (qsizetype i = 0; i < words.size(); ++i)
        if (!co_await others[i]) owned += words[i];
    co_return owned;
}
