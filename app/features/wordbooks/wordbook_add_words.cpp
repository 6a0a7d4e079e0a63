/*
 * Offers words that a wordbook lacks and adds the selected ones. fetch() gets candidates from a
 * search or from the newest words, then findInside() reads just enough of the wordbook to tell
 * which it contains, and visible() leaves those out. inside_ remembers how far the wordbook was
 * read, so later pages continue there.
 */
#include "wordbook_add_words.h"
#include "core/router.h"
#include "data/api/word.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/words/find_words.h"
#include "scan_texts.h"
#include "session.h"
#include "ui.h"
#include "wordbooks_texts.h"

WordbookAddWords::WordbookAddWords(Session &session, const QString &id)
    : id_(id),
      api_(session.api),
      words_(session.service<WordRepository>()),
      wordbooks_(session.service<WordbookRepository>()),
      ui_(session.ui) {
    follow(words_);
    connect(&words_, &WordRepository::removed, this, [this](const QString &id) {
        // A removed word must leave the selection, or add() would still send its id.
        if (state_.selected.contains(id)) toggle(id);
    });
}

Task<WordbookAddWords::Page> WordbookAddWords::fetch(int offset, int wanted) {
    const Run run = loads_.running();
    // what is shown meanwhile still needs the IDs
    if (offset == 0 && !isBeingReplaced()) inside_ = {.ids = inside_.ids};
    Page page;
    if (isSearchedByServer(state_.query)) {
        page.rows = co_await findWords(words_, api_, state_.query);
        page.total = int(page.rows.size());
    } else {
        const WordListResponse newest =
            co_await words_.list(WordListScope::Active, WordSort::Newest, wanted, offset);
        page = {newest.words, newest.totalCount};
    }
    co_await findInside(page.rows, run);
    co_return page;
}

/// Loads the words of the wordbook, newest first, until they are older than all of these.
Task<> WordbookAddWords::findInside(QList<WordResponse> words, Run) {
    Moment oldest = Moment::max();
    for (const WordResponse &word : words) oldest = std::min(oldest, word.createdAt.moment());
    // The wordbook is read from newest to oldest, so past the oldest candidate no match can
    // follow. At an equal time it reads on, because the next page may start with the same moment.
    while (!words.isEmpty() && inside_.until >= oldest) {
        const int from = inside_.loaded;
        // After the first two requests each one doubles what is loaded: limits of 200, 200, 400
        // and 800 reach 200, 400, 800 and 1600 words.
        const WordListResponse next = co_await wordbooks_.words(id_, std::max(from, 200), from);
        for (const WordResponse &word : next.words) inside_.ids += word.id;
        inside_.loaded = from + int(next.words.size());
        // Moment::min() marks the end of the wordbook. An empty page counts as the end too, or the
        // loop would repeat the same request.
        inside_.until = next.words.isEmpty() || inside_.loaded >= next.totalCount
            ? Moment::min()
            : next.words.last().createdAt.moment();
    }
}

// Such a query is matched in visible(), which can only find words that are loaded.
bool WordbookAddWords::needsAll() const {
    return !state_.query.isEmpty() && !isSearchedByServer(state_.query);
}

QList<WordResponse> WordbookAddWords::visible(const QList<WordResponse> &loaded) const {
    QList<WordResponse> active = loaded;
    active.removeIf(
        [this](const auto &word) { return word.mastered || inside_.ids.contains(word.id); });
    return needsAll() ? WordSearch(state_.query).matching(active) : active;
}

void WordbookAddWords::search(const QString &text) {
    reload();
    change([&](auto &next) { next.query = text.trimmed(); });
}

void WordbookAddWords::toggle(const QString &wordId) {
    change([&](auto &next) {
        if (!next.selected.removeAll(wordId)) next.selected += wordId;
    });
}

/// If the answer to an earlier attempt was lost, that may have added the words.
Task<> WordbookAddWords::add(QStringList wordIds) {
    // Cleared with each attempt, so only a direct retry with the same ids in the same order counts
    // as repeated.
    const bool isRepeated = std::exchange(unanswered_, {}) == wordIds;
    const auto answer = wordbooks_.addWords(id_, wordIds);
    if (const auto failure = co_await failureOf(answer)) {
        if (unanswered(failure)) unanswered_ = wordIds;
        ui_.warn(failure, WordbooksTexts(ui_.texts).addWordsFailed());
        if (isNotFound(failure)) co_await noticeRemoval();
        co_return;
    }
    const int added = (co_await answer).added;
    // A retry may report 0 because the first attempt had added everything. The message then gives
    // the number of ids, such as 3 for three words.
    if (added || isRepeated) {
        ui_.say(ScanTexts(ui_.texts).wordsAdded(added ? added : int(wordIds.size())));
        co_return ui_.router.close(this);
    }
    // their owner no longer shares them, or another device has added them
    ui_.warn(WordbooksTexts(ui_.texts).addWordsFailed());
    change([](auto &next) { next.selected.clear(); });
    refresh();
}

/// Reading the wordbook signals that it doesn't exist any more.
Task<> WordbookAddWords::noticeRemoval() {
    try {
        co_await wordbooks_.get(id_);
    } catch (const std::exception &) {}
}
