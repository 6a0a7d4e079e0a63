/*
 * Finds the dictionary words in lines of text. find() reports each phase and leads through them:
 * termsIn() combines the server's segmentation with what lists, readings and speakers in the text
 * reveal, refine() lets a language model correct the terms, and wordsFor() looks up those that the
 * learner doesn't have. lookup_ is shared by these steps, and several of them need the answers to
 * an earlier lookup. unsplit_ keeps a failed segmentation until it is clear whether words were
 * found without it.
 */
#include "word_finder.h"
#include "core/japanese.h"
#include "data/http/api_failure.h"
#include "domain/scan/annotations.h"
#include "domain/scan/answer_choices.h"
#include "domain/scan/counted_words.h"
#include "domain/scan/homonyms.h"
#include "domain/scan/joined_readings.h"
#include "domain/scan/kanji_rows.h"
#include "domain/scan/list_headings.h"
#include "domain/scan/listed_meanings.h"
#include "domain/scan/meaning_beside.h"
#include "domain/scan/speakers.h"
#include "domain/scan/term_filter.h"
#include "domain/scan/terms_in_text.h"
#include "domain/scan/misread_letters.h"
#include "domain/scan/misspelt_kana.h"
#include "domain/scan/verbs_as_read.h"
#include "features/words/search/owned_words.h"
#include "session.h"

WordFinder::WordFinder(Session &session, ScanEntryMode::Value mode)
    : session_(session),
      profile_(session.service<ProfileRepository>()),
      dictionary_(session.api),
      lookup_(session.api, session.api.language()),
      mode_(mode),
      refiner_(session.service<SegmentRefiner>()) {}

static QStringList termsOf(const ItemRows &rows) {
    QStringList terms;
    for (const TermSpan &item : rows | std::views::join) {
        if (!isLookupSafeTerm(item.term)) continue;
        // Both the corrected spellings and the original are looked up, because only the answers
        // show which of them are words.
        for (const QString &term : correctedKana(item.term) + QStringList{item.term}) {
            terms += term;
            for (const SegmentedTerm &word : possibleWords(term)) terms += word.base;
        }
    }
    for (qsizetype row = 0; row < rows.size(); ++row)
        for (const TermSpan &word : wordsOfReadings(rows, row)) terms += word.term;
    return terms;
}

/// Where there may have been words after all.
static int linesWithoutWords(const QStringList &lines, const QList<SourceRange> &places) {
    int count = 0, start = 0;
    for (const QString &line : lines) {
        const int end = start + int(line.size());
        count += std::ranges::any_of(line, isJapanese) &&
            std::ranges::none_of(places, [&](const SourceRange &place) {
                // A place belongs to the line in which it starts. If the first line has 3
                // characters, the second starts at 4, after the line break.
                return place.start >= start && place.start < end;
            });
        start = end + 1;
    }
    return count;
}

Task<Findings> WordFinder::find(QStringList lines, QString unclear) {
    emit reached(ScanPhase::Segmenting);
    const auto level = profile_.jlptLevel();  // in parallel, needed at the end
    const TextTerms text = co_await termsIn(lines, unclear);

    emit reached(ScanPhase::Refining);
    const auto refined = co_await refine(text.terms, lines.join('\n'));
    // Doubtful terms are determined while repeated terms are still in the list, since it matters
    // how often a term occurs.
    QStringList candidates = refined.terms, doubtful = doubtfulAmong(refined.terms);
    candidates.removeDuplicates();
    // What a list in the text presents as a word is kept, even if it looks like none.
    candidates.removeIf(
        [&](const QString &term) { return isNoWord(term) && !text.listed.lists(term); });
    doubtful.removeIf([&](const QString &term) { return text.listed.lists(term); });
    // Without any candidates, the failed segmentation is the reason, so it is reported as an error
    // rather than as an empty result.
    if (candidates.isEmpty() && unsplit_) std::rethrow_exception(unsplit_);
    if (candidates.isEmpty()) co_return {.refineFailure = refined.failure};

    emit reached(ScanPhase::LookingUp);
    const auto words = co_await wordsFor(candidates, doubtful, text.said);
    Findings found = findingsAmong(candidates, words, lines, text.spans);
    found.notChecked = lookup_.notChecked();
    // Here whole lines stood in for terms. If some were words, the result is shown, and the
    // Japanese lines without a word are counted as not checked.
    if (unsplit_) {
        if (found.words.isEmpty()) std::rethrow_exception(unsplit_);
        found.notChecked += linesWithoutWords(lines, found.places);
    }
    found.level = co_await level;
    found.refineFailure = refined.failure;
    co_return found;
}

/// Looks up whole items of lists meanwhile, since the server splits words such as 生年月日.
Task<WordFinder::TextTerms> WordFinder::termsIn(QStringList lines, QString unclear) {
    Furigana furigana = furiganaIn(withoutAnnotations(lines));
    // Has to be finished before the next line, which decides by the answers which readings are
    // really joined to a word.
    co_await lookup_.lookUpTogether(wordsJoinedWithReadings(furigana.lines));
    furigana = withoutJoinedReadings(furigana, lookup_.together());
    auto rows = listItems(furigana.lines);
    // the server knows which speakers are words, such as 客 but not 山口
    const QSet<QString> speakers = speakersIn(lines);
    // Otherwise the names at the start of spoken lines would be taken for items of a list.
    for (auto &row : rows)
        row.removeIf([&](const TermSpan &item) { return speakers.contains(item.term); });
    const bool isPicture = mode_ == ScanEntryMode::Image;
    const QStringList meanings = meaningsBeside(rows, furigana.lines);
    // Adds readings of the image with similar letters before the lookup. Once the answers are
    // there, withLikeliestLetters() chooses among them.
    if (isPicture) rows = withSimilarLetters(rows);
    const auto counted = countedIn(lines, furigana);
    // Awaited only after the segmentation, so that both requests run at the same time.
    const auto lookup = lookup_.lookUpTogether(termsOf(rows) + termsOf({counted}) + meanings);
    const auto parts = co_await segment(furigana.lines);
    co_await lookup;
    if (isPicture) {
        rows = withLikeliestLetters(rows, furigana.lines, lookup_.together(), unclear);
        co_await lookup_.lookUpTogether(termsOf(rows));  // those with the kanji that are left
    }
    rows = withCorrectedKana(rows, lookup_.together());
    const auto listed = listedWords(rows, furigana.lines, lookup_.together());
    // From here on the rows are final. The following steps add to the listed words, which later
    // overrule the segmentation.
    TextTerms text{.listed = toldApartByMeaning(listed, rows, lookup_.together(), furigana)};
    addTableOfCounters(text.listed, rows, lookup_.together(), furigana.lines);
    addCounted(text.listed, counted, rows, lookup_.together(), furigana.lines);
    QStringList heard = verbsWrittenAlike(parts, furigana);
    for (const TermSpan &word : wordsInKana(parts, furigana.lines)) heard += *word.reading;
    // The next two steps choose between words that sound alike, for which they need the entries of
    // these readings.
    co_await lookup_.lookUpTogether(heard);
    const auto asRead = withVerbsAsRead(parts, furigana, lookup_.together());
    const auto segments =
        withWholeWords(withWordsMeant(asRead, furigana.lines, lookup_.together()), text.listed);
    const auto notTaught =
        answerChoices(parts, furigana.lines) + listHeadings(rows, furigana.lines);
    // Has to come before termsInText(), which takes the readings from here.
    furigana.readings += text.listed.readings;
    // A term is suspect if it is just a piece of a listed word, or if it has unclear letters or
    // the like and no list explains it. This matters only for images.
    const auto isMisread = [&](const QString &term) {
        return text.listed.isFragment(term, segments.spans) ||
            (!text.listed.explains(term) &&
                mayBeMisread(term, segments.spans, furigana.lines, unclear));
    };
    for (const SegmentedTerm &term : termsInText(segments, furigana)) {
        text.terms += term.base;
        // A term that occurs with two readings gets two entries here, so that each can be looked
        // up as it was said.
        text.said[term.base] += {term,
            (isPicture && isMisread(term.base)) || isOnlyIn(notTaught, term.base, segments.spans) ||
                mayBeHomonym(term, segments.spans, text.listed, furigana.lines, lookup_.together()),
            isPicture ? unclearLetters(term.base, unclear) : 0,
            isPicture && isContradicted(term.base, text.listed, furigana.lines, lookup_.together()),
            translationBeside(term, segments.spans, furigana.lines)};
    }
    // The segments refer to lines without readings and annotations, whereas the words are
    // highlighted in the original ones.
    text.spans = furigana.inText(segments.spans);
    co_return text;
}

/// Splits the lines into terms. A line recognized in an image is often a single word, so that it
/// may be found even if the server fails.
Task<SegmentResponse> WordFinder::segment(QStringList lines) {
    unsplit_ = nullptr;
    try {
        SegmentResponse found = co_await dictionary_.segment(lines);
        // Spans are checked against the lines that were sent, since later steps use them as
        // positions.
        found.spans = spansWithin(lines, found.spans);
        co_return withNumbersInKanji(found);
    } catch (const std::exception &) {
        // The fallback is of no use for a text, whose lines are mostly sentences, or without a
        // connection, as the lookup needs the server as well.
        if (mode_ == ScanEntryMode::Text || unanswered(std::current_exception())) throw;
        unsplit_ = std::current_exception();
    }
    SegmentResponse whole;
    for (const QString &line : lines) whole.terms += {.base = line};
    co_return whole;
}

Task<SegmentRefineResult> WordFinder::refine(QStringList terms, QString text) {
    // Without a language model the terms remain as they are, and no failure is reported.
    if (!refiner_.refine) co_return {terms};
    co_return co_await refiner_.refine(terms, text, closing_.get_token());
}

/// Returns the words for each term. Looks up only those that the learner doesn't have.
Task<WordFinder::WordsByTerm> WordFinder::wordsFor(
    QStringList terms, QStringList doubtful, SaidTerms said) {
    QList<SpokenTerm> written;
    // A term that the language model introduced wasn't said in the text. It is treated as if it
    // occurred once, without a reading.
    for (const QString &term : terms)
        for (const SaidTerm &each : said.value(term, {{{.base = term}}}))
            written += {each.base, each.reading};
    const auto owned = co_await ownedAmong(session_, written);
    WordsByTerm words;
    SaidTerms others;
    for (const QString &term : terms) {
        // If a term occurs with two readings and the learner has one of them, that one is marked
        // as owned and only the other is looked up.
        for (const SaidTerm &each : said.value(term, {{{.base = term}}})) {
            if (owned.contains({each.base, each.reading}))
                words[term] += {.term = term, .owned = true};
            else others[term] += each;
        }
    }
    // Terms of which the learner has every reading need no lookup.
    terms.removeIf([&](const QString &term) { return !others.contains(term); });
    const WordsByTerm found = co_await lookUp(terms, doubtful, others);
    for (const QString &term : terms) words[term] += found[term];
    co_return words;
}

/// Marks the words that the learner has, if the dictionary has them in another spelling or reading
/// than the text.
Task<WordFinder::WordsByTerm> WordFinder::lookUp(
    QStringList terms, QStringList doubtful, SaidTerms said) {
    co_await lookup_.find(terms, doubtful, said);
    const auto spoken = [](const ExtractedWord &word) {
        // Relies on the order of MatchSource. For words matched in a looser way than by reading,
        // the reading is left empty.
        const bool isAsRead = word.matchSource && *word.matchSource <= MatchSource::Reading;
        return SpokenTerm{
            word.inKanji.isEmpty() ? word.term : word.inKanji, isAsRead ? word.reading : QString()};
    };
    QList<SpokenTerm> otherwise;
    WordsByTerm words;
    for (const QString &term : terms) {
        words[term] = lookup_.wordsOf(term);
        // Words spelt and read as in the text were already checked by wordsFor(), so only the
        // others are asked for.
        for (const ExtractedWord &word : words[term])
            if (std::ranges::none_of(said[term], [&](const SegmentedTerm &each) {
                    return SpokenTerm{each.base, each.reading} == spoken(word);
                }))
                otherwise += spoken(word);
    }
    const auto owned = co_await ownedAmong(session_, otherwise);
    for (const QString &term : terms)
        for (ExtractedWord &word : words[term])
            if (owned.contains(spoken(word))) word = {.term = word.term, .owned = true};
    co_return words;
}

/// Terms that may be recognition errors. Stricter for images.
QStringList WordFinder::doubtfulAmong(QStringList terms) const {
    const auto counts = termCounts(terms);
    terms.removeIf([&](const QString &term) {
        // In a text only terms that are doubtful in themselves remain. In an image, those that
        // shouldKeepOcrTerm() rejects remain too.
        return !isDoubtfulTerm(term) &&
            (mode_ == ScanEntryMode::Text || shouldKeepOcrTerm(term, counts));
    });
    return terms;
}
