#include "word_lookup.h"
#include "core/japanese.h"
#include "data/http/api_failure.h"
#include "domain/scan/deinflection.h"
#include "domain/scan/entry_by_meaning.h"
#include "domain/scan/furigana.h"
#include "domain/scan/term_filter.h"

Task<> WordLookup::find(QStringList terms, QStringList doubtful, SaidTerms said) {
    doubtful_ = doubtful;
    said_ = said;
    co_await lookUpTogether(terms);
    QStringList missing;
    for (const QString &term : terms) {
        const bool isAnswered = together_.contains(term);
        if (const auto entries = together_.value(term); !entries.isEmpty()) settle(term, entries);
        else if (!isAnswered || !doubtful_.contains(term)) missing += term;
    }
    co_await lookUp(missing);
    notChecked_ = missing;
    notChecked_.removeIf(
        [&](const QString &term) { return entries_.contains(term) || !isLookupSafeTerm(term); });
    if (!terms.isEmpty() && notChecked_.size() == terms.size()) std::rethrow_exception(failure_);
    for (const QString &term : missing) settle(term, entries_.value(term));

    const auto done = [&](const QString &term) {
        return words_.contains(term) || notChecked_.contains(term) || doubtful_.contains(term);
    };
    terms.removeIf(done);
    co_await tryOtherForms(terms);
    terms.removeIf(done);
    co_await tryHalves(terms);
}

Task<> WordLookup::lookUpTogether(QStringList terms) {
    const qsizetype atOnce = 200;
    terms.removeDuplicates();
    terms.removeIf([&](const QString &term) { return together_.contains(term); });
    for (qsizetype from = 0; from < terms.size(); from += atOnce) {
        try {
            const auto answer =
                co_await dictionary_.batchLookup(terms.mid(from, atOnce), language_);
            together_.insert(answer.found);
            for (const QString &term : answer.missing) together_[term];
        } catch (const std::exception &) {}  // they are looked up individually
    }
}

/// Looks up terms individually, with six requests in parallel.
Task<> WordLookup::lookUp(QStringList terms) {
    terms.removeDuplicates();
    terms.removeIf(
        [&](const QString &term) { return entries_.contains(term) || !isLookupSafeTerm(term); });
    queue_ = terms;
    std::vector<Task<>> workers;
    for (int i = 0; i < 6; ++i) workers.push_back(processQueue());
    for (const Task<> &worker : workers) co_await worker;
}

Task<> WordLookup::processQueue() {
    while (!queue_.isEmpty()) {
        const QString term = queue_.takeFirst();
        try {
            const auto answer = co_await dictionary_.lookup(term, false, language_);
            entries_[term] = answer.data;
        } catch (const std::exception &) {
            failure_ = std::current_exception();
            // offline: don't try the other terms
            if (!apiFailureOf(failure_)) queue_.clear();
        }
    }
}

/// Whether the text has a meaning of the word beside it.
static bool means(
    const QList<DictionaryResult> &entries, const ExtractedWord &word, const QString &beside) {
    const auto entry = std::ranges::find(entries, word.entryId, &DictionaryResult::id);
    return entry != entries.end() && entryByMeaning(beside, {*entry}, {});
}

/// Whether another word may be meant. One unclear letter of a common word is told by its others.
static bool isIllegible(const ExtractedWord &word, const SaidTerm &said) {
    const bool isCompound = std::ranges::count_if(said.base, isKanji) > 1;
    return !word.isConfirmed && said.unclear > (word.jlpt && isCompound ? 1 : 0);
}

void WordLookup::settle(const QString &term, const QList<DictionaryResult> &entries) {
    const QString plain = nfkc(term);
    for (const SaidTerm &said : said_.value(term, {{{.base = term}}})) {
        ExtractedWord word = toExtractedWord(said, entries, language_, said.beside);
        const bool isToldOtherwise =
            hasKanji(term) && said.isReadingGiven && isReadOtherwise(said.reading, word.reading);
        if (!word.entryId || isToldOtherwise) continue;
        const bool isCommonInKana = word.reading == plain && word.jlpt;  // もも
        if (doubtful_.contains(term) && kataToHira(word.term) != kataToHira(plain) &&
            !isCommonInKana)
            continue;
        word.matchSource = word.term == plain               ? MatchSource::Exact
            : kataToHira(word.reading) == kataToHira(plain) ? MatchSource::Reading
                                                            : MatchSource::Inflection;
        word.isConfirmed =
            (hasKanji(term) && said.isReadingGiven) || means(entries, word, said.beside);
        // 上野 is a place rather than こうずけ, a former province
        const bool isReadOtherwise =
            !said.reading.isEmpty() && kataToHira(said.reading) != kataToHira(word.reading);
        word.isContradicted = said.isContradicted;
        word.isGuess = said.isGuess || isIllegible(word, said) || (!word.jlpt && isReadOtherwise);
        words_[term] += word;
    }
}

/// Looks up the dictionary forms of inflected words.
Task<> WordLookup::tryOtherForms(QStringList terms) {
    QStringList all;
    for (const QString &term : terms) all += possibleBaseForms(term).sliced(1);
    co_await lookUp(all);
    for (const QString &term : terms) {
        QList<DictionaryResult> entries;
        for (const QString &form : possibleBaseForms(term).sliced(1))
            entries += entries_.value(form);
        ExtractedWord word = toExtractedWord({.base = term}, entries, language_);
        word.matchSource = MatchSource::Inflection;
        if (word.entryId) words_[term] = {word};
    }
}

/// Words of four kanji are often compounds: 図書館員 is 図書 and 館員.
Task<> WordLookup::tryHalves(QStringList terms) {
    terms.removeIf([](const QString &term) {
        return nfkc(term).size() != 4 || !std::ranges::all_of(nfkc(term), isKanji);
    });
    QStringList all;
    for (const QString &term : terms) all << nfkc(term).first(2) << nfkc(term).last(2);
    co_await lookUp(all);
    for (const QString &term : terms) {
        QList<ExtractedWord> halves;
        for (const QString &half : {nfkc(term).first(2), nfkc(term).last(2)}) {
            halves += toExtractedWord({.base = half}, entries_.value(half), language_);
            halves.last().matchSource = MatchSource::Split;
        }
        if (std::ranges::all_of(halves, &ExtractedWord::isKnown)) words_[term] = halves;
    }
}
