#include "game_word_saver.h"
#include "data/api/dictionary_api.h"
#include "data/api/word.h"
#include "data/http/api_failure.h"
#include "data/repositories/word_repository.h"
#include "game_dictionary_failure.h"
#include "session.h"

GameWordSaver::GameWordSaver(Session &session)
    : dictionary_(session.service<GameDictionaryRepository>()) {
    connect(&session.service<WordRepository>(), &WordRepository::removed, this,
        [this](const QString &word) {
            if (kept_.removeIf([&](const auto &kept) { return kept.value() == word; }))
                emit removed();
        });
}

void GameWordSaver::add(
    const QString &id, std::optional<DictionaryResult> entry, const QString &bookId) {
    if (kept_.contains({id, bookId})) return;
    failure_ = entry ? "" : "selectionChanged";
    if (entry) save(id, *entry, bookId).detach();
    else emit reported(failure_);
}

Task<> GameWordSaver::save(QString id, DictionaryResult entry, QString bookId) {
    const std::pair key(id, bookId);
    kept_[key] = {};
    emit reported("saving");
    try {
        const WordResponse word = co_await dictionary_.save(entry, bookId);
        kept_[key] = word.id;
        if (word.dictionaryEntryId != entry.id) failure_ = "otherEntrySaved";
    } catch (const std::exception &) {
        kept_.remove(key);
        const auto failure = std::current_exception();
        failure_ = isWorthRetrying(failure) ? "savedLater" : gameCodeOf(failure, "saveFailed");
    }
    emit reported(failure_.isEmpty() ? "saved" : failure_);
}

QString GameWordSaver::stateOf(const QString &id) const {
    QString state = "ready";
    for (const auto &[key, word] : kept_.asKeyValueRange())
        if (key.first == id && state != "saving") state = word.isEmpty() ? "saving" : "saved";
    return state;
}
