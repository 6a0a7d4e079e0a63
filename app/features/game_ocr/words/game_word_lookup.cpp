#include "game_word_lookup.h"
#include "domain/scan/entry_texts.h"
#include "features/words/search/owned_words.h"
#include "game_dictionary_failure.h"
#include "game_terms.h"
#include "session.h"

static constexpr qsizetype longest = 5000;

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
    for (const DictionaryResult &entry : found.entries) {
        rows_ += {.id = *entry.id,
            .term = cut(entryTerm(entry), 100),
            .reading = cut(entry.japanese[0].reading, 200),
            .meaning = cut(gameEntryMeaning(entry, session_.api.language()), 700)};
        entries_.insert(*entry.id, new DictionaryResult(entry));
    }
    for (const QString &term : found.missing)
        rows_ += {.id = "missing:" + term, .term = term, .state = "missing"};
    for (const QString &term : found.failed)
        rows_ += {.id = "failed:" + term, .term = term, .state = "failed"};
    rows_ = rows_.mid(0, most);
}

/// Finds the words that the learner already has, for sorting. The reading only matters between
/// words of the same writing.
Task<> GameWordLookup::findRegistered(Run) {
    QHash<QString, SpokenTerm> words;
    for (const GameVocabularyRow &row : rows_)
        if (row.state == "ready")
            words[row.id] = {row.term,
                std::ranges::count(rows_, row.term, &GameVocabularyRow::term) > 1 ? row.reading
                                                                                  : QString()};
    try {
        const auto owned = co_await ownedAmong(session_, words.values());
        words.removeIf([&](const auto &word) { return !owned.contains(word.value()); });
        registered_ = QSet(words.keyBegin(), words.keyEnd());
        emit registeredFound();
    } catch (const std::exception &) {}
}

std::optional<DictionaryResult> GameWordLookup::entry(const QString &id) const {
    const DictionaryResult *known = entries_.object(id);
    return known ? std::optional(*known) : std::nullopt;
}
