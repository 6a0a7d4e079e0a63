/*
 * Turns recognized text into a list of dictionary words, saves chosen ones and keeps the windows
 * informed. A result passes through `take` and `hear`, which drop repeated lines, then `analyze`,
 * which starts a lookup only for a new text or on demand; `lookUp` fills the rows. Each change of
 * what is shown goes through `publish`, which rebuilds the snapshot from the rows, saves and
 * translation and queues one message to the host. Texts are compared by their identity, which
 * ignores blanks and line ends between Japanese letters.
 */
#include "game_vocabulary_controller.h"
#include "config/settings.h"
#include "domain/scan/entry_texts.h"
#include "game_terms.h"
#include "game_word_order.h"
#include "session.h"

GameVocabularyController::GameVocabularyController(Session &session)
    : session_(session),
      bridge_(session.the<GameOcrBridge>()),
      dictionary_(session),
      settings_(session.the<GameReadingSettings>()),
      translation_(session),
      assistant_(session) {
    session.finishFirst([this] { return finishSaving(); });
    connect(&bridge_, &GameOcrBridge::read, this, &GameVocabularyController::take);
    connect(&bridge_, &GameOcrBridge::wordActed, this, &GameVocabularyController::perform);
    connect(&assistant_, &GameAiReading::read, this, [this](const QString &text) {
        if (holding_ && assistant_.isRunning()) return acceptProfileText(text);
        // A single reading is looked up even if the text is the same, a continuous one only if it
        // differs. `analyze` must come first, because it sets the `identity_` that is then
        // remembered as read by the assistant.
        analyze(text, !assistant_.isRunning());
        heard_.clear();
        readByAssistant_ = identity_;
    });
    connect(&session.the<WordRepository>(), &WordRepository::removed, this,
        [this](const QString &word) {
            // A removed word no longer counts as kept, so its row falls back from "saved" to
            // "ready" and can be added again.
            if (kept_.removeIf([&](const auto &kept) { return kept.value() == word; }))
                publish([](auto &) {});
        });
    connect(&translation_, &GameTranslation::changed, this, [this] { publish([](auto &) {}); });
    // The assistant's code goes only into the copy for the host, so the rows needn't be published
    // again.
    connect(&assistant_, &GameAiReading::changed, this, &GameVocabularyController::tellSoon);
    // The text keeps its identity when the language changes, so the lookup has to be forced to get
    // the meanings anew.
    connect(&session.settings.language, &AnySetting::changed, this, [this] {
        if (!state().sourceText.isEmpty()) analyze(state().sourceText, true);
    });
    for (const AnySetting *order :
        std::initializer_list<AnySetting *>{&settings_.wordOrder, &settings_.unregisteredFirst})
        connect(order, &AnySetting::changed, this, [this] { publish([](auto &) {}); });
}

/// The beginning of a text. No character is cut in half.
static QString cut(const QString &text, qsizetype most) {
    // With `most` at 100, a longer text whose unit at index 99 is the first half of a surrogate
    // pair is cut to 99 units.
    return text.left(most - (text.size() > most && text[most - 1].isHighSurrogate()));
}

/// Why something failed, told by its code.
static QString codeOf(std::exception_ptr failure, const char *otherwise) {
    try {
        // Rethrowing lets the catch clauses sort by type; the general one has to stay last, or it
        // would hide the others.
        std::rethrow_exception(failure);
    } catch (const GameDictionaryFailure &refusal) {
        return refusal.what();
    } catch (const JsonError &) { return "invalidResponse"; } catch (const std::exception &) {
        return otherwise;
    }
}

void GameVocabularyController::take(const GameOcrResult &result) {
    if (result.code == "session_cleared") return clear();
    if (assistant_.isRunning() && result.source == "screen") return;  // it reads better
    // Only the latest result is kept while the learner edits; `hold(false)` passes it through here
    // again.
    if (holding_ && (result.status == "ok" || result.status == "empty")) held_ = result;
    else if (result.code == "recognized") hear(results_.start(), result).start();
    // between two lines of a game the words stay
    else if (result.status == "empty" && result.source == "image") analyze({});
}

/// A line that still stands there replaces neither what the learner wrote since it came, nor what
/// the assistant read in the same picture.
Task<> GameVocabularyController::hear(Run run, GameOcrResult result) {
    if (result.source != "image") {
        const QString identity = gameOcrTextIdentity(result.text);
        const bool isRead = !identity_.isEmpty() && identity_ == readByAssistant_ &&
            co_await assistant_.hasRead(result.sequence);
        // The exchange comes first in the condition, so the line is remembered even if another
        // test drops it.
        if (identity == std::exchange(heard_, identity) || isRead ||
            TextNews::isSameLine(identity, replaced_))
            co_return;
        // The game has moved on to another line, so the text that the learner replaced needs no
        // more protection.
        replaced_.clear();
    }
    publish([&](auto &next) { next.sequence = result.sequence; });
    const bool isToRead = assistant_.isToRead(result);
    if (isToRead) {
        translation_.follow({});
        publish([&](auto &next) {
            next.phase = "loading";
            next.code = "ai_reading";
            next.sourceText = cut(result.text, 5000);
        });
        result.text = co_await assistant_.readBetter(run, result);
    }
    // The lookup is forced after a reading by the assistant: the phase was set to "loading" above,
    // and with an unchanged identity `analyze` would otherwise return and leave it there.
    analyze(result.text, isToRead);
}

void GameVocabularyController::hold(bool holding) {
    holding_ = holding;
    assistant_.hold(holding);
    // `holding_` is already false here, otherwise `take` would put the result back. The exchange
    // empties `held_` before it is handled.
    if (!holding && held_) take(*std::exchange(held_, {}));
}

/// Of a long text the beginning is looked up: its words are more than anybody reads.
void GameVocabularyController::analyze(const QString &whole, bool again) {
    const QString text = cut(whole, 5000);
    // The identity is that of the cut text, so texts that differ only after the first 5000 units
    // count as the same.
    const QString identity = gameOcrTextIdentity(text);
    translation_.follow(text);
    const bool isOther = std::exchange(identity_, identity) != identity;
    if (!again && !isOther) return;
    // A result held back before this text came is older than it and must not replace it later.
    held_.reset();
    saveFailure_.clear();
    if (!identity.isEmpty()) return lookUp(lookups_.start(), text, isOther).start();
    forget();
    publish([](auto &next) {
        next.phase = "idle";
        next.code = "empty";
        next.sourceText.clear();
    });
}

void GameVocabularyController::prefer(const QString &text) {
    results_.start();
    // If A was heard and the learner writes B, A is dropped as already heard, and a slightly
    // different reading of A is dropped if `isSameLine` matches it with `replaced_`.
    replaced_ = heard_;
    emit preferred();
    analyze(text, true);
}

Task<> GameVocabularyController::lookUp(Run run, QString text, bool isOther) {
    const qsizetype texts = 20;
    // Index 0 holds the entries of the current text, followed by those of earlier ones. Up to 20
    // texts are kept, so that a window still showing an older word can save it.
    entries_.prepend({});
    entries_ = entries_.mid(0, texts);
    search_ = std::make_unique<GameTextSearch>(session_.api, text);
    // Words found so far are shown at once, with the code still "looking" until the whole search
    // has ended.
    connect(search_.get(), &GameTextSearch::found, this, [this](const GameTextLookup &soFar) {
        showWords(soFar);
        publish([](auto &next) {
            next.phase = "ready";
            next.code = "looking";
        });
    });
    publish([&](auto &next) {
        next.phase = "loading";
        next.code = "looking";
        next.sourceText = text;
    });
    QString failure;
    try {
        const GameTextLookup all = co_await search_->run();
        showWords(all);
        publish([&](auto &next) {
            next.phase = "ready";
            // A failed term outranks the rest, so a text with nine words found and one failed is
            // "partial". Missing terms are rows too, so "noWords" means that there are neither
            // entries nor missing terms.
            next.code = !all.failed.isEmpty() ? "partial" : rows_.isEmpty() ? "noWords" : "found";
        });
        co_return findRegistered(run).start();
    } catch (const std::exception &) { failure = codeOf(std::current_exception(), "lookupFailed"); }
    // If words of this text have already been shown, they stay despite the failure, and so do the
    // rows when the same text is looked up again.
    if (isOther && entries_[0].isEmpty()) rows_.clear();  // they are those of the line before
    publish([&](auto &next) {
        next.phase = "error";
        next.code = failure;
    });
}

void GameVocabularyController::showWords(const GameTextLookup &found) {
    const qsizetype most = 100;
    rows_.clear();
    QHash<QString, DictionaryResult> entries;
    for (const DictionaryResult &entry : found.entries) {
        rows_ += {*entry.id, cut(entryTerm(entry), 100), cut(entry.japanese[0].reading, 200),
            cut(gameEntryMeaning(entry, session_.api.language()), 700)};
        entries[*entry.id] = entry;
    }
    // The prefix keeps these ids apart from those of entries. As their state isn't "ready",
    // `publish` leaves it alone and `findRegistered` skips them.
    for (const QString &term : found.missing)
        rows_ += {.id = "missing:" + term, .term = term, .state = "missing"};
    for (const QString &term : found.failed)
        rows_ += {.id = "failed:" + term, .term = term, .state = "failed"};
    // Entries come first, so the cut hits the others before them: of 95 entries, 4 missing and 3
    // failed terms, the last two failed ones are left out.
    rows_ = rows_.mid(0, most);
    entries_[0] = entries;
}

/// Which of the words the learner has already is only needed for their order.
Task<> GameVocabularyController::findRegistered(Run) {
    QStringList terms;
    for (const GameVocabularyRow &row : rows_)
        if (row.state == "ready") terms += row.term;
    if (terms.isEmpty()) co_return;
    try {
        registered_ = co_await session_.the<WordRepository>().existingTerms(terms);
        // Nothing is edited, but publishing sorts the rows again with the new `registered_`. If
        // the request fails, the order stays as it is.
        publish([](auto &) {});
    } catch (const std::exception &) {}
}

// Actions come from this window and, through `wordActed`, from the host. Reloading books or
// retrying is ignored while the same thing is still loading.
void GameVocabularyController::perform(const GameWordAction &action) {
    const QString bookId = action.bookId.value_or(QString());
    if (action.action == "add") save(action.id, bookId).start();
    else if (action.action == "book") chooseBook(action.id);
    else if (action.action == "reloadBooks" && state().bookStatus != "loading")
        loadBooks(bookLists_.start()).start();
    else if (action.action == "retryTranslation") translation_.retry();
    else if (action.action == "retry" && state().phase != "loading")
        analyze(state().sourceText, true);
}

Task<> GameVocabularyController::save(QString id, QString bookId) {
    const auto text =
        std::ranges::find_if(entries_, [&](const auto &entries) { return entries.contains(id); });
    // The book is part of the key, so one word can be saved to two books, while a second request
    // for the same book is ignored.
    const std::pair key(id, bookId);
    if (kept_.contains(key)) co_return;
    if (text == entries_.end()) {  // a window was open for it too long
        saveFailure_ = "selectionChanged";
        co_return publish([](auto &) {});
    }
    // An empty value means that the save is under way. It is set before the first wait, so that a
    // repeated click finds it.
    kept_[key] = {};
    saveFailure_.clear();
    publish([](auto &next) { next.code = "saving"; });
    try {
        // `value` copies the entry before the coroutine waits, since a new text may shift or drop
        // the items of `entries_` meanwhile.
        const WordResponse word = co_await dictionary_.save(text->value(id), bookId);
        kept_[key] = word.id;
    } catch (const std::exception &) {
        // Without the key the row is "ready" again, and the learner can retry.
        kept_.remove(key);
        saveFailure_ = codeOf(std::current_exception(), "saveFailed");
    }
    // After a failure "saved" doesn't show, because `publish` puts `saveFailure_` over the code.
    publish([](auto &next) {
        if (next.total) next.code = "saved";
    });
}

Task<> GameVocabularyController::finishSaving() {
    // This relies on `save` replacing each empty value with a word id or removing it, and then
    // publishing, which emits `changed`.
    co_await until(*this, &ViewModel::changed,
        [this] { return std::ranges::none_of(kept_, &QString::isEmpty); });
}

QString GameVocabularyController::stateOf(const QString &id) const {
    QString state = "ready";
    // One save under way outweighs finished ones: a word saved in one book and being saved to
    // another is "saving".
    for (const auto &[key, word] : kept_.asKeyValueRange())
        if (key.first == id && state != "saving") state = word.isEmpty() ? "saving" : "saved";
    return state;
}

static bool isAmong(const QList<GameVocabularyBook> &books, const QString &id) {
    return std::ranges::find(books, id, &GameVocabularyBook::id) != books.end();
}

void GameVocabularyController::chooseBook(const QString &id) {
    saveFailure_.clear();
    if (isAmong(state().books, id)) publish([&](auto &next) { next.bookId = id; });
}

Task<> GameVocabularyController::loadBooks(Run) {
    publish([](auto &next) { next.bookStatus = "loading"; });
    try {
        QList<GameVocabularyBook> books;
        for (const WordbookResponse &book : co_await dictionary_.ownedBooks())
            books += {book.id, cut(book.name, 200)};
        publish([&](auto &next) {
            next.books = books.mid(0, 200);
            next.bookStatus = books.isEmpty() ? "empty" : "ready";
            // A choice that is still in the list is kept. Otherwise a single book is chosen by
            // itself, and with several the learner has to choose.
            if (!isAmong(next.books, next.bookId))
                next.bookId = books.size() == 1 ? books[0].id : QString();
        });
    } catch (const std::exception &) {
        publish([](auto &next) { next.bookStatus = "error"; });
    }
}

// `entries_` stays, unlike in `clear`, so words of earlier texts can still be saved from a window
// that shows them.
void GameVocabularyController::forget() {
    lookups_.start();
    search_.reset();
    rows_.clear();
    saveFailure_.clear();
}

void GameVocabularyController::clear() {
    forget();
    assistant_.stop();
    translation_.follow({});
    entries_.clear();
    identity_.clear();
    heard_.clear();
    replaced_.clear();
    results_.start();
    held_.reset();
    publish([](auto &next) {
        // The sequence and revision go on counting instead of starting again, and the list of
        // books doesn't depend on the text. The remaining fields return to their defaults.
        next = {.sequence = next.sequence,
            .revision = next.revision,
            .books = next.books,
            .bookId = next.bookId,
            .bookStatus = next.bookStatus};
    });
}

/// Shows the words as they are now, here and in the other windows.
void GameVocabularyController::publish(auto edit) {
    GameVocabularySnapshot next = state();
    edit(next);
    // This comes after the edit, so a failed save stays visible through later changes until
    // `saveFailure_` is cleared.
    if (!saveFailure_.isEmpty()) next.code = saveFailure_;
    next.translationStatus = ifAny(translation_.status());
    next.translation = next.translationStatus ? std::optional(translation_.text()) : std::nullopt;
    // States are worked out on the copy; `rows_` keeps "ready", so a row can change from "saving"
    // to "saved" or back with the next call.
    next.rows = rows_;
    for (GameVocabularyRow &row : next.rows)
        if (row.state == "ready") row.state = stateOf(row.id);
    next.total = int(next.rows.size());
    ++next.revision;
    // The snapshot keeps the rows in the order of the lookup; only the list shown here is sorted
    // by the settings.
    show(next,
        orderGameWords(next.rows, settings_.wordOrder.value(), settings_.unregisteredFirst.value(),
            registered_));
    tellSoon();
}

/// The other windows are told later: all at once would hold up the screen.
void GameVocabularyController::tellSoon() {
    // The flag lets only the first of several changes queue a call, so three in a row lead to one
    // message with the latest state.
    if (!std::exchange(isTelling_, true))
        QMetaObject::invokeMethod(this, &GameVocabularyController::tell, Qt::QueuedConnection);
}

void GameVocabularyController::tell() {
    // Cleared before the message goes out, so that a change from here on queues another one.
    isTelling_ = false;
    GameVocabularySnapshot words = state();
    if (!assistant_.code().isEmpty()) words.code = assistant_.code();  // nothing else tells them
    bridge_.publish(words);
}
