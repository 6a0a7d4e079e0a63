#include "owned_words.h"
#include "core/japanese.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/word_repository.h"
#include "domain/scan/entry_texts.h"
#include "session.h"
#include <map>

/// How the learner's own words with this writing are read. One in another writing is the word that
/// this writing usually means.
static Task<QStringList> readingsOf(Session &session, QString term, QString usual) {
    QStringList readings;
    for (const WordResponse &known :
        (co_await session.service<WordRepository>().search(term)).words)
        if (known.userId == session.userId && known.term == term)
            readings += searchKey(known.reading);
    if (readings.isEmpty() && !usual.isEmpty()) readings += usual;
    co_return readings;
}

/// Whether the learner has the word with another pronunciation of the same entry: 言う is いう or
/// ゆう.
static bool isOnlyPronouncedOtherwise(
    const SpokenTerm &word, const QStringList &known, const QList<DictionaryResult> &entries) {
    return std::ranges::any_of(entries, [&](const DictionaryResult &entry) {
        QStringList readings;
        for (const JapaneseForm &form : entry.japanese)
            if (form.word == word.term) readings += searchKey(form.reading);
        return readings.contains(searchKey(word.reading)) &&
            std::ranges::any_of(
                known, [&](const QString &reading) { return readings.contains(reading); });
    });
}

/// How this writing is usually read.
static QString usualReading(const QString &term, const QList<DictionaryResult> &entries) {
    for (const DictionaryResult &entry : entries)
        for (const JapaneseForm &form : entry.japanese)
            if (form.word == term) return searchKey(form.reading);
    return {};
}

/// Whether the learner may have another word that is written so: 辛い is からい or つらい. Asking
/// for each would take long, since most words have rare readings, too.
static bool mayBeAnother(const SpokenTerm &word, const QList<DictionaryResult> &entries) {
    return std::ranges::any_of(entries, [&](const DictionaryResult &entry) {
        return isUsual(entry) &&
            std::ranges::none_of(entry.japanese, [&](const JapaneseForm &form) {
                return form.word == word.term && searchKey(form.reading) == searchKey(word.reading);
            });
    });
}

Task<QSet<SpokenTerm>> ownedAmong(Session &session, QList<SpokenTerm> words) {
    QStringList terms;
    for (const SpokenTerm &word : words)
        if (!word.term.isEmpty()) terms += word.term;
    if (terms.isEmpty()) co_return {};
    const auto existing = co_await session.service<WordRepository>().existingTerms(terms);
    words.removeIf([&](const SpokenTerm &word) { return !existing.contains(word.term); });
    QStringList written;
    const qsizetype atOnce = 200;  // of a longer text, the other words count as owned
    for (const auto &[term, reading] : words)
        if (!reading.isEmpty() && hasKanji(term) && !written.contains(term) &&
            written.size() < atOnce)
            written += term;
    Keyed<QList<DictionaryResult>> entries;
    if (!written.isEmpty())
        entries = (co_await DictionaryRepository(session.api).batchLookup(written)).found;
    std::map<QString, Task<QStringList>> readings;  // in parallel
    for (const SpokenTerm &word : std::as_const(words))
        if (written.contains(word.term) && !readings.contains(word.term) &&
            mayBeAnother(word, entries[word.term]))
            readings.emplace(word.term,
                readingsOf(session, word.term, usualReading(word.term, entries[word.term])));
    QSet<SpokenTerm> owned;
    QHash<SpokenTerm, QStringList> otherwise;  // with the readings that the learner knows
    for (const SpokenTerm &word : words) {
        const auto asked = readings.find(word.term);
        const QStringList known = asked == readings.end() ? QStringList() : co_await asked->second;
        const QString reading = searchKey(word.reading);
        if (reading.isEmpty() || known.isEmpty() || known.contains(reading)) owned += word;
        else otherwise[word] = known;
    }
    for (const auto &[word, known] : otherwise.asKeyValueRange())
        if (isOnlyPronouncedOtherwise(word, known, entries[word.term])) owned += word;
    co_return owned;
}

/// Whether they sound alike, without what only makes a word polite: お茶 is 茶, but 紅茶 isn't.
static bool soundsLike(const QString &one, const QString &other) {
    const QString sound = soundKey(kataToHira(one)), otherSound = soundKey(kataToHira(other));
    return std::ranges::any_of(QStringList{"", "お", "ご"}, [&](const QString &polite) {
        return polite + sound == otherSound || polite + otherSound == sound;
    });
}

std::optional<WordResponse> ownedWord(const QList<WordResponse> &words, const QString &entryId,
    const QList<JapaneseForm> &forms, Spelling spelling) {
    const auto isSame = [&](const WordResponse &word) {
        return word.dictionaryEntryId == entryId ||
            std::ranges::any_of(forms, [&](const JapaneseForm &form) {
                return word.term == form.word.value_or(form.reading) &&
                    word.reading == form.reading;
            });
    };
    const auto sounds = [&](const WordResponse &word) {
        return std::ranges::any_of(forms,
            [&](const JapaneseForm &form) { return soundsLike(word.reading, form.reading); });
    };
    auto found = std::ranges::find_if(words, isSame);
    if (found == words.end() && spelling == Spelling::Any)
        found = std::ranges::find_if(words, sounds);
    return found == words.end() ? std::nullopt : std::optional(*found);
}

Task<std::optional<WordResponse>> findOwned(
    Session &session, CreateWordRequest word, Spelling spelling) {
    for (const QString &query : QStringList{word.term, word.reading}) {
        auto own = (co_await session.service<WordRepository>().search(query)).words;
        own.removeIf([&](const WordResponse &each) { return each.userId != session.userId; });
        const auto found = ownedWord(
            own, word.dictionaryEntryId, {{.reading = word.reading, .word = word.term}}, spelling);
        if (found) co_return found;
    }
    co_return std::nullopt;
}
