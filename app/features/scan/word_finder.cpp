#include "word_finder.h"
#include "domain/scan/entries_in_text.h"
#include "domain/scan/list_items.h"
#include "domain/scan/term_filter.h"
#include "domain/scan/written_readings.h"
#include "owned_words.h"
#include "session.h"

WordFinder::WordFinder(Session &session, ScanEntryMode::Value mode)
    : session_(session),
      profile_(session.service<ProfileRepository>()),
      dictionary_(session.api),
      listLookup_(session.api, session.api.language()),
      lookup_(session.api, session.api.language()),
      mode_(mode),
      refiner_(session.service<SegmentRefiner>()) {}

Task<Findings> WordFinder::find(QStringList lines) {
    emit reached(ScanPhase::Segmenting);
    const auto level = profile_.jlptLevel();  // in parallel, needed at the end
    const WrittenReadings written = writtenReadings(withoutHeader(lines));
    const auto listed = listItems(written.lines);
    const auto items =  // in parallel
        wordsAmong(mode_ == ScanEntryMode::Image ? withSimilarLetters(listed) : listed);
    const auto parts = co_await segment(written.lines);
    const auto segments = withWholeWords(parts, co_await items);
    QStringList terms;
    SaidTerms said;
    for (const SegmentedTerm &term : termsInText(segments, written)) {
        terms += term.base;
        said[term.base] += term;
    }
    emit reached(ScanPhase::Refining);
    const auto refined = co_await refine(terms, lines.join('\n'));
    QStringList candidates = refined.terms;
    candidates.removeDuplicates();
    candidates.removeIf(shouldRejectExtractedTerm);
    if (candidates.isEmpty()) co_return {.refineFailure = refined.failure};

    emit reached(ScanPhase::LookingUp);
    const auto words = co_await wordsFor(candidates, doubtfulAmong(refined.terms), said);
    Findings found = findingsAmong(candidates, words, lines, written.inText(segments.spans));
    found.notChecked = lookup_.notChecked();
    found.level = co_await level;
    found.refineFailure = refined.failure;
    co_return found;
}

/// Splits the lines into terms. A line recognized in an image is often a single word.
Task<SegmentResponse> WordFinder::segment(QStringList lines) {
    try {
        co_return co_await dictionary_.segment(lines);
    } catch (const std::exception &) {
        if (mode_ == ScanEntryMode::Text) throw;
    }
    SegmentResponse whole;
    for (const QString &line : lines) whole.terms += {.base = line};
    co_return whole;
}

/// Returns the items that the dictionary has as a word, with their reading if the list gives one.
Task<QList<TermSpan>> WordFinder::wordsAmong(QList<TermSpan> items) {
    QStringList terms;
    SaidTerms said;
    for (const TermSpan &item : items) {
        terms += item.term;
        said[item.term] +=
            {.base = item.term, .reading = item.reading.value_or(""), .isReadingGiven = true};
    }
    co_await listLookup_.find(terms, terms, said);
    QList<TermSpan> words;
    for (TermSpan &item : items) {
        const auto found = listLookup_.wordsOf(item.term);
        if (!found.first().isKnown()) continue;
        if (std::ranges::none_of(
                found, [&](const ExtractedWord &word) { return item.reading == word.reading; })) {
            item.reading.reset();
            item.end = item.start + int(item.term.size());
        }
        words += item;
    }
    co_return words;
}

Task<SegmentRefineResult> WordFinder::refine(QStringList terms, QString text) {
    if (!refiner_.refine) co_return {terms};
    co_return co_await refiner_.refine(terms, text, cancelled_.get_token());
}

/// Readings that the text doesn't show are only a guess, unless it has several words written so.
static SpokenTerm spokenTerm(const SegmentedTerm &term, const SaidTerms &said) {
    const bool isSure = term.isReadingGiven || said.value(term.base).size() > 1;
    return {term.base, isSure ? term.reading : QString()};
}

/// Returns the words for each term. Looks up only those that the learner doesn't have.
Task<WordFinder::WordsByTerm> WordFinder::wordsFor(
    QStringList terms, QStringList doubtful, SaidTerms said) {
    QList<SpokenTerm> written;
    for (const QString &term : terms)
        for (const SegmentedTerm &each : said.value(term, {{.base = term}}))
            written += spokenTerm(each, said);
    const auto owned = co_await ownedAmong(session_, written);
    WordsByTerm words;
    SaidTerms others;
    for (const QString &term : terms) {
        for (const SegmentedTerm &each : said.value(term, {{.base = term}})) {
            if (owned.contains(spokenTerm(each, said)))
                words[term] += {.term = term, .owned = true};
            else others[term] += each;
        }
    }
    terms.removeIf([&](const QString &term) { return !others.contains(term); });
    const WordsByTerm found = co_await lookUp(terms, doubtful, others);
    for (const QString &term : terms) words[term] += found[term];
    co_return words;
}

/// Marks the words that the learner has in another spelling.
Task<WordFinder::WordsByTerm> WordFinder::lookUp(
    QStringList terms, QStringList doubtful, SaidTerms said) {
    co_await lookup_.find(terms, doubtful, said);
    const auto spoken = [](const ExtractedWord &word) {
        return SpokenTerm{
            word.term, word.matchSource == MatchSource::Reading ? word.reading : QString()};
    };
    QList<SpokenTerm> otherwise;
    WordsByTerm words;
    for (const QString &term : terms) {
        words[term] = lookup_.wordsOf(term);
        for (const ExtractedWord &word : words[term])
            if (word.term != term) otherwise += spoken(word);
    }
    const auto owned = co_await ownedAmong(session_, otherwise);
    for (const QString &term : terms)
        for (ExtractedWord &word : words[term])
            if (word.term != term && owned.contains(spoken(word)))
                word = {.term = word.term, .owned = true};
    co_return words;
}

/// Terms that may be recognition errors. Stricter for images.
QStringList WordFinder::doubtfulAmong(QStringList terms) const {
    const auto counts = buildTermFrequencyMap(terms);
    terms.removeIf([&](const QString &term) {
        return !isDoubtfulTerm(term) &&
            (mode_ == ScanEntryMode::Text || shouldKeepOcrTerm(term, counts));
    });
    return terms;
}
