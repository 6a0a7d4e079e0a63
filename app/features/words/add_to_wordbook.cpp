#include "add_to_wordbook.h"
#include "data/api/word.h"
#include "ui.h"
#include "wordbooks_texts.h"

AddToWordbook::AddToWordbook(
    WordRepository &words, WordbookRepository &wordbooks, const Ui &ui, QString wordId)
    : words_(words), wordbooks_(wordbooks), ui_(ui), wordId_(std::move(wordId)) {
    // a sheet that was closed may have gone on
    connect(&wordbooks, &WordbookRepository::wordsChanged, this, [this](const QString &id) {
        if (!state_.pendingIds.contains(id)) refresh();
    });
}

Task<> AddToWordbook::load(Run) {
    const auto owned = wordbooks_.owned();
    AddToWordbookState next;
    for (const auto &wordbook : (co_await wordbooks_.forWord(wordId_)).wordbooks)
        next.memberOf += wordbook.id;
    next.ownedWordbooks = (co_await owned).wordbooks;
    next.pendingIds = state_.pendingIds;
    publish(next);
}

Task<> AddToWordbook::move(QString wordbookId, bool out) {
    change([&](auto &next) { next.pendingIds += wordbookId; });
    std::exception_ptr failure;
    if (out) {
        failure = co_await failureOf(wordbooks_.removeWord(wordbookId, wordId_));
    } else {
        const auto item = wordbooks_.addWord(wordbookId, wordId_);
        failure = co_await failureOf(item);
        if (!failure) wordId_ = (co_await item).wordId;  // a word of others was copied
    }
    change([&](auto &next) {
        next.pendingIds.removeAll(wordbookId);
        if (failure) return;
        if (out) next.memberOf.removeAll(wordbookId);
        else next.memberOf += wordbookId;
    });
    const WordbooksTexts texts(ui_.texts);
    const auto wordbook =
        std::ranges::find(state_.ownedWordbooks, wordbookId, &WordbookResponse::id);
    const bool isShared = wordbook != state_.ownedWordbooks.end() && wordbook->shared;
    if (!failure)
        co_return ui_.say(!out ? texts.wordAdded()
                : isShared     ? texts.wordRemovedShared()
                               : texts.wordRemoved());
    // signals the removal if the word doesn't exist any more, which closes its page with a notice
    if (isNotFound(failure) && isNotFound(co_await failureOf(words_.get(wordId_)))) co_return;
    ui_.warn(failure, texts.toggleFailed());
}
