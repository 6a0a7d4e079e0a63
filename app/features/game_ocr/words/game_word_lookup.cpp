#include "game_word_lookup.h"
#include "data/repositories/word_repository.h"
#include "domain/scan/entry_texts.h"
#include "features/words/search/owned_words.h"
#include "game_dictionary_failure.h"
#include "game_ocr_texts.h"
#include "game_terms.h"
#include "session.h"
#include "ui/kit/ui.h"

static constexpr qsizetype longest = 5000;

GameWordLookup::GameWordLookup(Session &session) : session_(session) {
    connect(&session.service<WordRepository>(), &WordRepository::removed, this,
        [this] { findOwned(removals_.start()).detach(); });
}

bool GameWordLookup::lookUp(const QString &whole, bool again) {
    const QString text = cut(whole, longest);
    const QString identity = gameOcrTextIdentity(text);
    emit begun(text);
    const bool isOther = std::exchange(identity_, identity) != identity;
    if (!again && !isOther) return false;
    const Run run = runs_.start();
    text_ = text;
    if (!identity.isEmpty()) {
        search(run, text, isOther).detach();
        return true;
    }
    text_.clear();
    search_.reset();
    rows_.clear();
    setPhase("idle", "empty");
    return true;
}

void GameWordLookup::await(const QString &text) {
    emit begun({});
    text_ = cut(text, longest);
    setPhase("loading", "ai_reading");
}

void GameWordLookup::clear() {
    runs_.cancel();
    search_.reset();
    identity_.clear();
    text_.clear();
    rows_.clear();
    entries_.clear();
    emit begun({});
    setPhase("idle", "ready");
}

void GameWordLookup::setPhase(const char *phase, const QString &code) {
    phase_ = phase;
    code_ = code;
    emit reported(code);
}

Task<> GameWordLookup::search(Run run, QString text, bool isOther) {
    isOutdated_ |= isOther;
    search_ = std::make_unique<GameTextSearch>(session_.api, text);
    connect(search_.get(), &GameTextSearch::found, this, [this](const GameTextLookup &soFar) {
        take(soFar);
        setPhase("ready", "looking");
    });
    setPhase("loading", "looking");
    QString failure;
    try {
        const GameTextLookup all = co_await search_->run();
        take(all);
        setPhase("ready",
            !all.failed.isEmpty() ? "partial"
                : rows_.isEmpty() ? "noWords"
                                  : "found");
        removals_.cancel();  // an earlier answer is about other rows
        co_return findRegistered(run).detach();
    } catch (const std::exception &) {
        failure = gameCodeOf(std::current_exception(), "lookupFailed");
    }
    if (isOutdated_) rows_.clear();
    setPhase("error", failure);
}

void GameWordLookup::take(const GameTextLookup &found) {
    const qsizetype most = 100;
    rows_.clear();
    isOutdated_ = false;
    const GameOcrTexts texts(session_.ui.texts);
    for (const DictionaryResult &entry : found.entries) {
        const QString meaning = cut(gameEntryMeaning(entry, session_.api.language()), 700);
        rows_ += {.id = *entry.id,
            .term = cut(entryTerm(entry), 100),
            .reading = cut(entry.japanese[0].reading, 200),
            .meaning = found.guesses.contains(*entry.id) ? texts.guess(meaning) : meaning};
        entries_.insert(*entry.id, new DictionaryResult(entry));
    }
    for (const QString &term : found.missing)
        rows_ += {.id = "missing:" + term, .term = term, .state = "missing"};
    for (const QString &term : found.failed)
        rows_ += {.id = "failed:" + term, .term = term, .state = "failed"};
    rows_ = rows_.mid(0, most);
}

/// The IDs of the rows that the learner already has. The reading only matters between words of the
/// same writing.
static Task<QSet<QString>> ownedRows(Session &session, QList<GameVocabularyRow> rows) {
    QHash<QString, SpokenTerm> words;
    for (const GameVocabularyRow &row : rows)
        if (row.state == "ready")
            words[row.id] = {row.term,
                std::ranges::count(rows, row.term, &GameVocabularyRow::term) > 1 ? row.reading
                                                                                 : QString()};
    const auto owned = co_await ownedAmong(session, words.values());
    words.removeIf([&](const auto &word) { return !owned.contains(word.value()); });
    co_return QSet(words.keyBegin(), words.keyEnd());
}

Task<> GameWordLookup::findRegistered(Run) {
    try {
        registered_ = owned_ = co_await ownedRows(session_, rows_);
        emit registeredFound();
    } catch (const std::exception &) {}
}

/// What was saved meanwhile isn't added, since that would move it in the list.
Task<> GameWordLookup::findOwned(Run) {
    if (owned_.isEmpty()) co_return;
    try {
        owned_ &= co_await ownedRows(session_, rows_);
        emit registeredFound();
    } catch (const std::exception &) {}
}

std::optional<DictionaryResult> GameWordLookup::entry(const QString &id) const {
    const DictionaryResult *known = entries_.object(id);
    return known ? std::optional(*known) : std::nullopt;
}
