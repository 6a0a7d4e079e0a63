/*
 * Turns an image or text into dictionary words and adds the chosen ones. The input stays in file_,
 * picture_ or text_, so that a search can be repeated. scan() makes lines of it, has a WordFinder
 * search them and passes the result to show(), which fills found_ and publishes the state. The
 * selection consists of keys in the state and is resolved against found_ when words are added.
 * What couldn't be added remains in missing_ for another attempt.
 */
#include "scan_view_model.h"
#include "core/background.h"
#include "core/clipboard.h"
#include "core/convert.h"
#include "core/japanese.h"
#include "core/picture.h"
#include "core/router.h"
#include "data/http/api_failure.h"
#include "data/repositories/word_repository.h"
#include "domain/scan/chats.h"
#include "domain/scan/copied_columns.h"
#include "domain/scan/preview_ranking.h"
#include "domain/scan/romaji_lines.h"
#include "domain/scan/segmentation_chunks.h"
#include "domain/scan/wrapped_rows.h"
#include "features/words/word_add_queue.h"
#include "scan_texts.h"
#include "session.h"
#include "share_texts.h"
#include "word_finder.h"
#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

constexpr double documentWidth = 20;  // of columns and mails; lines of songs and lists are shorter

ScanViewModel::ScanViewModel(
    Session &session, HostChannels &host, ScanEntryMode::Value mode, const QVariant &brought)
    : ViewModel(Ready), session_(session), ui_(session.ui), recognizer_(host), mode_(mode) {
    if (mode == ScanEntryMode::Text) text_ = brought.toString();
    else picture_ = brought.toByteArray();
    connect(&session.service<WordAddQueue>(), &WordAddQueue::delivered, this,
        &ScanViewModel::countRetried);
    connect(&ui_.texts, &Texts::changed, this, &ScanViewModel::showWords);
    // A text of exactly 5000 characters is still searched. A longer one only stays in text_, and
    // the phase remains Idle.
    if (!picture_.isEmpty() || (!text_.trimmed().isEmpty() && text_.size() <= maximumLength()))
        scan(loads_.start()).detach();
}

ScanViewModel::~ScanViewModel() = default;

void ScanViewModel::startExtraction(const QList<QUrl> &files) {
    if (files.size() > 1) ui_.say(ScanTexts(ui_.texts).oneImageAtATime());
    file_ = files.first();
    readFile(loads_.start()).detach();
}

void ScanViewModel::startExtraction(const QByteArray &picture) {
    // Without this, a retry could read an older file instead of this picture.
    file_.clear();
    picture_ = picture;
    scan(loads_.start()).detach();
}

Task<> ScanViewModel::readFile(Run run) {
    publish({.phase = ScanPhase::Recognizing});
    // The lambda has its own copy of the URL, because file_ may change on this thread while the
    // file is read on another.
    picture_ = co_await inBackground([file = file_] { return contentsOf(file); });
    co_await scan(run);
}

void ScanViewModel::retryExtraction() {
    // This has to be found out before readFile() publishes a new state, which clears the flag. A
    // picture from the clipboard has no file, so its bytes are used again.
    const bool readAgain = state().unreadable && !file_.isEmpty();
    (readAgain ? readFile(loads_.start()) : scan(loads_.start())).detach();
}

void ScanViewModel::startExtractionFromClipboard() {
    const QMimeData *copied = QGuiApplication::clipboard()->mimeData();
    if (!copied) return;
    const QByteArray picture = copiedPicture(*copied);
    const QList<QUrl> files = copiedFiles(*copied);
    // A picture takes precedence over files, and files over text. Text opens the page for texts,
    // whose model starts the search in its constructor.
    if (!picture.isEmpty()) startExtraction(picture);
    else if (!files.isEmpty()) startExtraction(files);
    else if (copied->text().trimmed().isEmpty()) ui_.say(ShareTexts(ui_.texts).empty());
    else ui_.router.go("/words/scan-text", copied->text());
}

void ScanViewModel::startExtractionFromText(const QString &text) {
    // text_ keeps the previous text, which a retry would search.
    if (text.size() > maximumLength()) return publish({.tooLong = true});
    text_ = text;
    scan(loads_.start()).detach();
}

void ScanViewModel::reset(bool keepText) {
    loads_.cancel();
    finder_.reset();
    recognition_.reset();
    if (!keepText) text_.clear();
    picture_.clear();
    publish({});
}

static QStringList linesOfText(const QString &text) {
    // Romaji become kana before rows and columns are joined, so the later steps and the shown
    // source text have the kana.
    const QString inKana = withRomajiAsKana(normalizedForSegmentation(text));
    return chunkForSegmentation(joinCopiedColumns(joinWrappedRows(inKana, documentWidth)));
}

Task<> ScanViewModel::scan(Run run) {
    // The previous finder goes first, so that its signals can't change the phase of this search.
    finder_.reset();
    small_ = {};
    try {
        const QStringList lines =
            mode_ == ScanEntryMode::Image ? co_await linesOfPicture(run) : linesOfText(text_);
        finder_ = std::make_unique<WordFinder>(session_, mode_);
        connect(finder_.get(), &WordFinder::reached, this,
            [this](ScanPhase::Value phase) { publish({.phase = phase}); });
        const Findings found = co_await finder_->find(lines, unclear_);
        show(found, lines);
        if (found.refineFailure) warnOf(*found.refineFailure);
    } catch (const std::exception &failure) {
        // The phase is still Recognizing only if the failure came before the finder reported
        // Segmenting, that is, while the image was read or recognized. The old state is evaluated
        // before the new one replaces it.
        publish({.phase = ScanPhase::Error,
            .unreadable = state().phase == ScanPhase::Recognizing,
            .unknownFormat = mode_ == ScanEntryMode::Image ? unknownFormatOf(picture_) : QString(),
            .offline = unanswered(std::current_exception()),
            .japaneseUnavailable = std::string_view(failure.what()) == "japanese_unavailable"});
        emit failed(std::current_exception());
    }
}

Task<QStringList> ScanViewModel::linesOfPicture(Run) {
    publish({.phase = ScanPhase::Recognizing});
    recognition_ = std::make_unique<ScopedStopSource>();
    // The thumbnail also serves as a check: an image that can't be decoded ends the scan before
    // the recognition starts.
    small_ = co_await inBackground([file = picture_] { return decodeSquare(file, 320); });
    if (small_.isNull()) throw std::runtime_error("The image is invalid or too large");
    // The thumbnail isn't part of the state, so the page has to be told about it separately.
    emit changed();
    const RecognizedText text = co_await recognizer_.recognize(picture_, recognition_->get_token());
    // Both are used after this method: scan() passes the unclear characters to the finder, and
    // show() counts the unread lines as not checked. For a text they remain empty and 0.
    unclear_ = text.unclear;
    unread_ = text.unread;
    // Decided once from all lines, so that each paragraph is joined by the same rule.
    const bool hasChoices = !isChat(text.lines.join('\n'));
    QStringList lines;
    for (const QString &paragraph : text.lines)
        for (const QString &line : joinWrappedRows(paragraph, 10, hasChoices).split('\n'))
            lines += chunkForSegmentation(withNumbersApart(line));
    co_return lines;
}

/// Beginners write Japanese in romaji, too.
static bool isInLatin(const QString &text) {
    // Applied to the lines after the conversion to kana: a single Japanese character, even one
    // that came from romaji, makes the result false.
    const auto isLatin = [](QChar c) { return c.script() == QChar::Script_Latin; };
    return std::ranges::any_of(text, isLatin) && std::ranges::none_of(text, isJapanese);
}

void ScanViewModel::show(const Findings &found, const QStringList &lines) {
    // Has to be set before the state is built, since wordsMatching() and the count of addable
    // words read it.
    found_ = found.words;
    showWords();
    // For a learner at level 3 this is {3, 6}: words of that level and those without a level are
    // selected at first. If the level is unknown, all levels are.
    const QList<int> preset = found.level ? QList{*found.level, noLevel} : ScanState().jlptPreset;
    publish({.phase = found_.isEmpty() ? ScanPhase::Empty : ScanPhase::Preview,
        .selected = wordsMatching(preset),
        .jlptPreset = preset,
        .addableCount = int(std::ranges::count_if(found_, &ExtractedWord::isKnown)),
        .noMatches = found_.isEmpty() && !found.candidates.isEmpty(),
        .notCheckedCount = found.notChecked + unread_,
        .inLatin = isInLatin(lines.join('\n')),
        .sourceText = lines.join('\n'),
        .sourceWords = found.places,
        .unmatchedTerms = found.unmatched});
}

void ScanViewModel::showWords() {
    // The meaning is taken anew from the entry that each word carries, so a change of language
    // needs no further lookup.
    for (ExtractedWord &word : found_) word.inEntry.translate(word.meaning, ui_.texts.isKorean());
    rows_.show(found_);
}

QString ScanViewModel::assistant() const { return finder_ ? finder_->refiner().label : QString(); }

/// The words are shown without the correction by the language model.
void ScanViewModel::warnOf(SegmentRefineFailure failure) const {
    const ScanTexts texts(ui_.texts);
    // Needs a finder, which exists here because scan() calls this right after its search.
    const auto &[label, vendor, refine] = finder_->refiner();
    switch (failure) {
    case SegmentRefineFailure::Key: return ui_.warn(texts.refineFailedKey(label));
    case SegmentRefineFailure::Billing: return ui_.warn(texts.refineFailedBilling(label, vendor));
    case SegmentRefineFailure::Other: return ui_.warn(texts.refineFailed(label));
    }
}

QStringList ScanViewModel::wordsMatching(const QList<int> &levels) const {
    QStringList keys;
    for (const ExtractedWord &word : found_) {
        // Words that the learner has come without an entry ID, so they are never selected. A word
        // without a level counts as 6.
        if (word.entryId && !isGuess(word) && levels.contains(word.jlpt.value_or(noLevel)))
            keys += word.key;
    }
    return keys;
}

void ScanViewModel::toggleSelection(const QString &key) {
    if (busy()) return;  // the words are being added
    change([&](ScanState &state) {
        if (!state.selected.removeOne(key)) state.selected += key;
    });
}

void ScanViewModel::toggleAll() {
    change([&](ScanState &state) {
        // With 3 of 10 addable words selected, this selects all and resets the levels; with 10 of
        // 10 it clears both.
        const bool selectsAll = state.selected.size() < state.addableCount;
        state.jlptPreset = selectsAll ? ScanState().jlptPreset : QList<int>();
        state.selected.clear();
        for (const ExtractedWord &word : found_)
            if (selectsAll && word.entryId) state.selected += word.key;
    });
}

void ScanViewModel::toggleLevel(int level) {
    QList<int> levels = state().jlptPreset;
    // Removing 3 from {1, 2, 3, 4, 5, 6} and adding it again puts it at the end, hence the
    // sorting. The new selection replaces what was picked by hand.
    if (!levels.removeOne(level)) levels += level;
    std::ranges::sort(levels);
    change([&](ScanState &state) {
        state.jlptPreset = levels;
        state.selected = wordsMatching(levels);
    });
}

QList<WordFormValues> ScanViewModel::selectedWords() const {
    QList<WordFormValues> selected;
    // Going through found_ keeps the order of the list, whatever the order in which words were
    // selected.
    for (const ExtractedWord &word : found_)
        if (word.entryId && state().selected.contains(word.key))
            selected += {.dictionaryEntryId = *word.entryId,
                .term = word.term,
                .reading = word.reading,
                .meaning = word.meaning,
                .jlptLevel = word.jlpt,
                .inEntry = word.inEntry};
    return selected;
}

/// Updates the summary when the learner has a waiting word after all.
void ScanViewModel::countRetried(const CreateWordRequest &word) {
    // Words that aren't from this scan aren't in missing_ and change nothing. Removing the others
    // also keeps addMissing() from adding them a second time.
    if (busy() || !state().waitingCount || !missing_.removeOne(word)) return;
    change([](ScanState &state) {
        ++state.addedCount;
        --state.waitingCount;
    });
}

Task<> ScanViewModel::addWords(QList<WordFormValues> words, int leftOut) {
    QList<CreateWordRequest> wanted;
    for (const WordFormValues &word : words) wanted += convert<CreateWordRequest>(word);
    return add(wanted, leftOut);
}

Task<> ScanViewModel::add(QList<CreateWordRequest> wanted, int leftOut) {
    // A second tap while words are being added has no effect.
    if (busy()) co_return;
    const auto adding = session_.service<WordAddQueue>().add(this, wanted);
    co_await failureOf(adding);
    const AddedWords result = co_await adding;
    // This replaces the list, so that the next retry covers just what is still missing.
    missing_ = result.failed + result.waiting;
    change([&](ScanState &state) {
        state.phase = ScanPhase::Done;
        // Added and skipped words accumulate over retries, while failed and waiting ones are
        // counted anew. If 7 of 10 words are added and 3 fail, a retry that adds 2 leads to 9
        // added and 1 failed.
        state.addedCount += result.added;
        state.skippedCount += result.skipped;
        state.reviewSkippedCount += leftOut;
        state.failedCount = int(result.failed.size());
        state.waitingCount = int(result.waiting.size());
    });
}
