/*
 * Turns a text into words to learn and adds those that are chosen. A scan cuts the text into
 * lines, has them segmented into terms, looks up the terms that the learner does not own, and
 * shows the ranked words with their places in the text. The published phase follows these steps,
 * and found_ holds the words on which selecting and adding rely. Selections are kept as terms in
 * the state and become requests only when words are added.
 */
#include "scan_view_model.h"
#include "data/repositories/profile_repository.h"
#include "dialogs.h"
#include "domain/scan/preview_ranking.h"
#include "domain/scan/segmentation_chunks.h"
#include "domain/scan/term_filter.h"
#include "domain/text/japanese.h"
#include "l10n/texts.h"
#include "session.h"
#include "word_lookup.h"

// Counted in UTF-16 units, as QString does. A text of exactly this length is still accepted.
constexpr qsizetype longestText = 5000;

ScanViewModel::ScanViewModel(Session &session, const QString &text)
    : ViewModel(Ready), words_(session.the<WordRepository>()), profile_(session.the<ProfileRepository>()), api_(session.api), ui_(session.ui), text_(text) {
    // A blank or overlong text is kept in text_ but not searched, so the page can still show it.
    if (!text.trimmed().isEmpty() && text.size() <= longestText) retryExtraction();
}

// Defined here because the header only declares WordLookup, and unique_ptr needs the complete type
// to delete it.
ScanViewModel::~ScanViewModel() = default;

void ScanViewModel::startExtractionFromText(const QString &text) {
    // Normalized before it is measured, since NFKC can lengthen a text: the single character ㌔
    // becomes the two of キロ.
    const QString plain = nfkc(text);
    if (plain.size() > longestText) return publish({.tooLong = true});
    text_ = plain;
    retryExtraction();
}

void ScanViewModel::reset(bool keepText) {
    // Takes a new run without giving it to a scan, which is how the one under way is forgotten. It
    // comes before the empty state is published.
    loads_.start();
    if (!keepText) text_.clear();
    publish({});
}

Task<> ScanViewModel::scan(Run run) {
    publish({.phase = ScanPhase::Segmenting});
    try {
        co_await findWords(run, chunkForSegmentation(text_));
    } catch (const std::exception &) {
        // The phase is published before the signal, so whoever hears of the failure already finds
        // the Error phase. The exception is only current inside this handler.
        publish({.phase = ScanPhase::Error});
        emit failed(std::current_exception());
    }
}

/// What is left of the terms once those are gone that are no words to learn.
static QStringList candidatesAmong(QStringList terms) {
    // Different forms in the text can share a base form, and each base is needed once. The first
    // occurrence keeps its place.
    terms.removeDuplicates();
    terms.removeIf(shouldRejectExtractedTerm);
    return terms;
}

Task<> ScanViewModel::findWords(Run, QStringList lines) {
    const auto level = profile_.jlptLevel();  // is needed last
    const auto segments = co_await DictionaryRepository(api_).segment(lines);
    QStringList terms;
    for (const SegmentedTerm &term : segments.terms) terms += term.base;
    const QStringList candidates = candidatesAmong(terms);
    if (candidates.isEmpty()) co_return publish({.phase = ScanPhase::Empty});

    publish({.phase = ScanPhase::LookingUp});
    const auto owned = co_await words_.existingTerms(candidates);
    // Only unowned terms are looked up, but show() still gets all candidates.
    QStringList unknown = candidates;
    unknown.removeIf([&](const QString &term) { return owned.contains(term); });
    // Each scan gets a new lookup. show() reads its words from it, so look() has to be finished by
    // then.
    lookup_ = std::make_unique<WordLookup>(api_, api_.language());
    co_await lookup_->look(unknown);
    const auto own = co_await level;
    // A learner at level 3 starts with the words of level 3 and those without a level. Without a
    // level in the profile, the default preset applies.
    show(candidates, owned, own ? QList{*own, noLevel} : ScanState().jlptPreset, lines, segments.spans);
}

void ScanViewModel::show(const QStringList &candidates, const QSet<QString> &owned, const QList<int> &preset, const QStringList &lines, const QList<TermSpan> &spans) {
    QList<ExtractedWord> all;
    QHash<QString, QStringList> origins;  // the terms that led to a word
    for (const QString &term : candidates) {
        for (const ExtractedWord &word : lookup_->wordsOf(term)) {
            all += word;
            origins[word.term] += term;
        }
    }
    // found_ must be set before the state is built, because termsMatching() reads it.
    found_ = dropUnresolved(rerankWords(all, owned), owned);
    rows_.show(found_);

    // An Empty phase with noMatches set means that there were terms but no words came of them.
    // When there are no terms at all, findWords() publishes Empty without it.
    ScanState next{.phase = found_.isEmpty() ? ScanPhase::Empty : ScanPhase::Preview, .ownedTerms = owned.values(), .selectedTerms = termsMatching(preset),
                   .jlptPreset = preset, .addableCount = int(std::ranges::count_if(found_, &ExtractedWord::isKnown)), .noMatches = found_.isEmpty(),
                   .notCheckedCount = lookup_->notChecked(), .sourceText = lines.join('\n')};
    QStringList sought;
    for (const ExtractedWord &word : found_) sought += origins[word.term];
    const SourceSpanIndex places = buildSourceSpans(lines, sought, spans);
    // Turns places within a line into places in the joined text, where each line break takes one
    // more unit. After "abc", the next line begins at 4, so its span 0 to 2 becomes 4 to 6.
    for (int line = 0, begin = 0; line < lines.size(); begin += int(lines[line++].size()) + 1)
        for (const auto &[start, end] : places.lines[line]) next.sourceWords += {begin + start, begin + end};
    // A word is unmatched only if none of the terms that led to it has a place in the text.
    for (const ExtractedWord &word : found_)
        if (std::ranges::all_of(origins[word.term], [&](const QString &term) { return places.unmatched.contains(term); })) next.unmatchedTerms += word.term;
    publish(next);
}

QStringList ScanViewModel::termsMatching(const QList<int> &levels) const {
    QStringList terms;
    // Words without a dictionary entry cannot be added, so no level selects them.
    for (const ExtractedWord &word : found_)
        if (word.entryId && levels.contains(word.jlpt.value_or(noLevel))) terms += word.term;
    return terms;
}

void ScanViewModel::toggleSelection(const QString &term) {
    change([&](ScanState &state) { if (!state.selectedTerms.removeOne(term)) state.selectedTerms += term; });
}

// With 3 of 5 addable words selected, the default preset is applied. With all 5 selected, an empty
// preset clears the selection.
void ScanViewModel::toggleAll() { applyJlptPreset(state().selectedTerms.size() < state().addableCount ? ScanState().jlptPreset : QList<int>()); }

void ScanViewModel::toggleLevel(int level) {
    QList<int> levels = state().jlptPreset;
    if (!levels.removeOne(level)) levels += level;
    // Sorted so that the same levels give the same list, in whatever order they were tapped.
    std::ranges::sort(levels);
    applyJlptPreset(levels);
}

void ScanViewModel::applyJlptPreset(const QList<int> &levels) {
    change([&](ScanState &state) {
        state.jlptPreset = levels;
        state.selectedTerms = termsMatching(levels);
    });
}

QList<CreateWordRequest> ScanViewModel::selectedWords() const {
    QList<CreateWordRequest> selected;
    // The requests follow the order of found_, not the order of selection. The check for an entry
    // also makes it valid to dereference entryId below.
    for (const ExtractedWord &word : found_)
        if (word.entryId && state().selectedTerms.contains(word.term))
            selected += {.dictionaryEntryId = *word.entryId, .jlptLevel = word.jlpt, .meaning = word.meaning, .reading = word.reading, .term = word.term};
    return selected;
}

/// Who has left the page meanwhile hears of the words that are missing.
static Task<> tellWhoLeft(WordRepository &, QPointer<ScanViewModel> page, Task<AddedWords> adding, const Ui &ui) {
    // Holds its own copy of the task that add() awaits too, so it goes on when the page is gone.
    const AddedWords result = co_await adding;
    // The QPointer is null once the view model is destroyed. While it lives, its state tells of
    // the failures instead.
    if (!page && !result.failed.isEmpty()) ui.warn(ui.texts.scan().addFailed(int(result.failed.size())));
}

Task<> ScanViewModel::add(QList<CreateWordRequest> wanted, int leftOut) {
    if (busy()) co_return;
    const auto adding = addWords(words_, wanted);
    tellWhoLeft(words_, this, adding, ui_).start();
    co_await failureOf(adding);
    const AddedWords result = co_await adding;
    failed_ = result.failed;
    // The added and skipped words sum up over retries, but the failed ones are replaced. If 8 of
    // 10 are added and a retry adds the other 2, the state goes from 8 added and 2 failed to 10
    // and 0.
    change([&](ScanState &state) {
        state.phase = ScanPhase::Done;
        state.addedCount += result.added;
        state.skippedCount += result.skipped;
        state.reviewSkippedCount += leftOut;
        state.failedCount = int(result.failed.size());
    });
}

Task<> ScanViewModel::askToDiscard() {
    const auto texts = ui_.texts.scan();
    const bool agreed = co_await confirm(ui_.router, {.title = texts.discardTitle(), .message = texts.discardBody(), .confirmLabel = texts.discard()});
    // Resets without keepText, so the text goes as well as the words.
    if (agreed) reset();
}
