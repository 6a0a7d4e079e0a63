#include "add_words.h"
#include "data/http/api_failure.h"
#include "word_error.h"
#include <QEventLoopLocker>

namespace {

enum class Fate { Added, OwnedBefore, Failed };

/// Fails only when nobody answers.
Task<Fate> addWord(WordRepository &words, CreateWordRequest word) {
    try {
        co_await words.create(word);
        co_return Fate::Added;
    } catch (const std::exception &) {
        const auto failure = std::current_exception();
        if (!apiFailureOf(failure)) throw;
        co_return isDuplicateWordError(failure) ? Fate::OwnedBefore : Fate::Failed;
    }
}

}  // namespace

Task<AddedWords> addWords(WordRepository &words, QList<CreateWordRequest> wanted) {
    const QEventLoopLocker open;  // a program without a window ends only after this
    AddedWords result;
    try {
        for (; !wanted.isEmpty(); wanted.removeFirst()) {
            const Fate fate = co_await addWord(words, wanted.first());
            if (fate == Fate::Added) ++result.added;
            else if (fate == Fate::OwnedBefore) ++result.skipped;
            else result.failed += wanted.first();
        }
    } catch (const std::exception &) {
        // Nobody is there: each further word would only keep the learner waiting.
    }
    result.failed += wanted;
    co_return result;
}
