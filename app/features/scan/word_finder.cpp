#include "word_finder.h"
#include "core/sentence_readings.h"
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
    const WrittenReadings written = writtenReadings(lines);
    const auto listed = listItems(written.lines);
    const auto items =  // in parallel
        wordsAmong(mode_ == ScanEntryMode::Image ? withSimilarLetters(listed) : listed);
    const auto parts = co_await segment(written.lines);
    const auto segments = withWholeWords(parts, co_await items);
    QStringList terms;
    QHash<QString, SegmentedTerm> said;
    for (const SegmentedTerm &term : termsInText(segments, written.lines)) {
        terms += term.base;
        said[term.base] = term;
    }
    QList<QMap<qsizetype, SentenceReading>> shown;
    for (const QString &line : written.lines) shown += sentenceReadings(line);
    for (const TermSpan &span : segments.spans) {
        if (!said.contains(span.term)) continue;
        SegmentedTerm &term = said[span.term];
        const QString given = written.of(span),
                      start = shown.value(span.line).value(span.start).reading;
        if (!given.isEmpty()) term.reading = given;
        // a sentence may tell the reading as well: 辛い思い is つらい
        if (!given.isEmpty() || (!start.isEmpty() && term.reading.startsWith(start)))
            term.isReadingGiven = true;
    }
    emit reached(ScanPhase::Refining);
    const auto refined = co_await refine(terms, lines.join('\n'));
    QStringList candidates = refined.terms;
    candidates.removeDuplicates();
    candidates.removeIf(shouldRejectExtractedTerm);
    if (candidates.isEmpty()) co_return {.refineFailure = refined.failure};

    emit reached(ScanPhase::LookingUp);
    const auto owned = co_await lookUp(candidates, doubtfulAmong(refined.terms), said);
    Findings found =
        findingsAmong(candidates, owned, lookup_, lines, written.inText(segments.spans));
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
    QHash<QString, SegmentedTerm> said;
    for (const TermSpan &item : items) {
        terms += item.term;
        said[item.term] = {
            .base = item.term, .reading = item.reading.value_or(""), .isReadingGiven = true};
    }
    co_await listLookup_.find(terms, terms, said);
    QList<TermSpan> words;
    for (TermSpan &item : items) {
        const ExtractedWord word = listLookup_.wordsOf(item.term).first();
        if (!word.isKnown()) continue;
        if (item.reading != word.reading) {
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

/// Looks up the terms that the learner doesn't have. Returns those that the learner has, including
/// other spellings. Readings that the text doesn't show are only a guess.
Task<QSet<QString>> WordFinder::lookUp(
    QStringList terms, QStringList doubtful, QHash<QString, SegmentedTerm> said) {
    QList<SpokenTerm> written, otherwise;
    for (const QString &term : terms) {
        const SegmentedTerm heard = said.value(term);
        written += {term, heard.isReadingGiven ? heard.reading : QString()};
    }
    QSet<QString> owned = co_await ownedTerms(written);
    terms.removeIf([&](const QString &term) { return owned.contains(term); });
    co_await lookup_.find(terms, doubtful, said);
    for (const QString &term : terms)
        for (const ExtractedWord &word : lookup_.wordsOf(term))
            if (word.term != term)
                otherwise += {
                    word.term, word.matchSource == MatchSource::Reading ? word.reading : QString()};
    owned += co_await ownedTerms(otherwise);
    co_return owned;
}

Task<QSet<QString>> WordFinder::ownedTerms(QList<SpokenTerm> words) {
    QSet<QString> terms;
    for (const SpokenTerm &word : co_await ownedAmong(session_, words)) terms += word.term;
    co_return terms;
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
