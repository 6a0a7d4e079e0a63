#include "word_create.h"
#include "core/convert.h"
#include "core/router.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "data/repositories/word_repository.h"
#include "session.h"
#include "word_error.h"
#include "words_texts.h"

WordCreate::WordCreate(
    Session &session, SttService &speech, const QString &firstQuery, const QStringList &wordbookIds)
    : ViewModel(Ready),
      ui_(session.ui),
      wordRepository_(session.service<WordRepository>()),
      wordbookRepository_(session.service<WordbookRepository>()),
      search_(session, speech, firstQuery),
      wordbooks_(wordbookRepository_) {
    if (!wordbookIds.isEmpty()) suggest(wordbookIds).detach();
}

Task<> WordCreate::suggest(QStringList wordbookIds) {
    try {
        const QList<WordbookResponse> own = (co_await wordbookRepository_.owned()).wordbooks;
        const auto found = std::ranges::find_if(
            own, [&](const WordbookResponse &each) { return wordbookIds.contains(each.id); });
        if (found == own.end()) co_return;
        suggested_ = {found->id};
        emit changed();
    } catch (const std::exception &) {
        // Optional.
    }
}

void WordCreate::submit(const WordFormValues &word, const QStringList &wordbookIds, bool stay) {
    if (!busy()) add(word, wordbookIds, stay).detach();
}

/// Owned by the repository, so that the word is saved even if the page is closed. Returns whether
/// it was added to all wordbooks.
static Task<bool> createWord(WordRepository &words, WordbookRepository &wordbooks,
    CreateWordRequest word, QStringList wordbookIds) {
    const WordResponse made = co_await words.create(word);
    std::vector<Task<WordbookItemResponse>> filings;
    for (const QString &id : wordbookIds) filings.push_back(wordbooks.addWord(id, made.id));
    bool everywhere = true;
    for (const auto &filing : filings) {
        try {
            co_await filing;
        } catch (const std::exception &) { everywhere = false; }
    }
    co_return everywhere;
}

Task<> WordCreate::add(WordFormValues word, QStringList wordbookIds, bool stay) {
    const WordsTexts texts(ui_.texts);
    const auto kept = createWord(
        wordRepository_, wordbookRepository_, convert<CreateWordRequest>(word), wordbookIds);
    if (const auto failure = co_await failureOf(kept))
        co_return ui_.warn(
            failure, isDuplicateWordError(failure) ? texts.duplicateWord() : texts.createFailed());
    const bool filed = co_await kept;
    if (!filed) ui_.warn(texts.wordAddedWordbookFailed());
    else ui_.say(stay ? texts.wordAddedContinue() : texts.wordAdded());
    if (stay) emit readyForNext();
    else ui_.router.close(this);
}
