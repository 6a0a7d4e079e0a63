#include "word_add_queue.h"
#include "core/json/codec.h"
#include "core/view_model.h"
#include "core/waiting.h"
#include "data/http/api_failure.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "features/words/form/word_error.h"
#include "features/words/search/owned_words.h"
#include "scan_texts.h"
#include "session.h"
#include "ui.h"
#include "words_texts.h"

using namespace std::chrono_literals;

WordAddQueue::WordAddQueue(Session &session)
    : session_(session),
      words_(session.service<WordRepository>()),
      wordbooks_(session.service<WordbookRepository>()),
      ui_(session.ui),
      stored_(*session.platform.preferences, "words_v1:" + session.userId, isJsonOf<WordToAdd>),
      held_(*session.platform.preferences, "words_v1:" + session.userId + ":held",
          isJsonOf<WordToAdd>) {
    session.runBeforeSignOut([this] { return finish(); }, 30s);
    // nobody may sign in again
    connect(&session, &Session::suspended, this, [this] { open_.reset(); });
    stored_.add(held_.all()).detach();
    held_.clear().detach();
    start();
}

/// Adds what earlier sessions have left.
void beginAddingWords(Session &session) { session.service<WordAddQueue>(); }

static QString written(const WordToAdd &word) { return jsonText(encode(word)); }
static QStringList written(const QList<CreateWordRequest> &words) {
    QStringList texts;
    for (const CreateWordRequest &word : words) texts += written({.word = word});
    return texts;
}

void WordAddQueue::hold(const QList<CreateWordRequest> &words) {
    const QStringList texts = written(words);
    held_.add(texts).detach();
    for (const QString &text : held_.all())
        if (!texts.contains(text)) held_.remove(text).detach();
}

void WordAddQueue::forget(const WordResponse &word) {
    for (const QString &text : stored_.all()) {
        const auto wanted = decode<WordToAdd>(parseJson(text)).word;
        if (requests_.contains(text) ||
            !ownedWord({word}, wanted.dictionaryEntryId,
                {{.reading = wanted.reading, .word = wanted.term}}, Spelling::Same))
            continue;
        next_.removeOne(text);
        stored_.remove(text).detach();
    }
}

Task<AddedWords> WordAddQueue::add(QPointer<ViewModel> page, QList<CreateWordRequest> words) {
    const QStringList texts = written(words);
    stored_.add(texts).detach();
    std::vector<Task<AddedWord>> all;
    for (const QString &text : texts) all.push_back(request(text));
    start();
    AddedWords result;
    for (qsizetype i = 0; i < words.size(); ++i) {
        try {
            ++((co_await all[i]).isNew ? result.added : result.skipped);
        } catch (const std::exception &) {
            const auto failure = std::current_exception();
            if (isDuplicateWordError(failure)) ++result.skipped;
            else (isWorthRetrying(failure) ? result.waiting : result.failed) += words[i];
        }
    }
    if (!page || !page->hasPage()) warnOf(result);
    co_return result;
}

Task<AddedWord> WordAddQueue::add(const WordToAdd &word, const Task<> &check) {
    stored_.add({written(word)}).detach();
    const auto added = request(written(word), check);
    start();
    return added;
}

Task<AddedWord> WordAddQueue::request(const QString &text, const std::optional<Task<>> &check) {
    if (!open_) open_.emplace();
    return requests_.try_emplace(text, check).first->second.added.wait();
}

/// Tries all stored words.
void WordAddQueue::start() {
    for (const QString &text : stored_.all())
        if (!next_.contains(text)) next_ += text;
    if (!next_.isEmpty() && !working_) work().detach();
}

Task<> WordAddQueue::work() {
    working_ = true;
    while (!next_.isEmpty()) {
        const QString text = next_.first();
        try {
            const AddedWord added = co_await deliver(text);
            next_.removeOne(text);
            stored_.remove(text).detach();
            if (const auto request = requests_.extract(text)) request.mapped().added.set(added);
        } catch (const std::exception &) {
            const auto failure = std::current_exception();
            fail(unanswered(failure) ? next_ : QStringList(text), failure);
        }
    }
    working_ = false;
    open_.reset();
    emit finished();
}

void WordAddQueue::fail(const QStringList &texts, std::exception_ptr failure) {
    for (const QString &text : texts) {
        next_.removeOne(text);
        if (isWorthRetrying(failure)) retry_.start();
        else stored_.remove(text).detach();
        if (const auto request = requests_.extract(text)) request.mapped().added.fail(failure);
        else if (!isWorthRetrying(failure)) reportRejected(text, failure);
    }
}

/// Nobody waits for the words of earlier sessions.
void WordAddQueue::reportRejected(const QString &text, std::exception_ptr failure) {
    // the wordbook was deleted meanwhile
    if (isNotFound(failure)) return ui_.warn(WordsTexts(ui_.texts).wordAddedWordbookFailed());
    rejected_ += decode<WordToAdd>(parseJson(text)).word.term;
    ui_.warn(ScanTexts(ui_.texts).rejected(rejected_.join(", ")));
}

Task<AddedWord> WordAddQueue::deliver(QString text) {
    if (const auto request = requests_.find(text); request != requests_.end())
        if (const auto check = request->second.check) co_await *check;
    const auto wanted = decode<WordToAdd>(parseJson(text));
    const AddedWord added = co_await create(wanted);
    if (!wanted.wordbookId.isEmpty()) co_await wordbooks_.addWord(wanted.wordbookId, added.word.id);
    emit delivered(wanted.word);
    co_return added;
}

/// The word may exist, also because of an earlier attempt.
Task<AddedWord> WordAddQueue::create(WordToAdd wanted) {
    if (!wanted.wordbookId.isEmpty())
        if (const auto word = co_await findOwned(session_, wanted.word, Spelling::Same))
            co_return {*word, false};
    std::exception_ptr failure;
    try {
        co_return {co_await words_.create(wanted.word)};
    } catch (const HttpFailure &) { failure = std::current_exception(); }
    if (isDuplicateWordError(failure))
        if (const auto word = co_await findOwned(session_, wanted.word, Spelling::Any))
            co_return {*word, false};
    std::rethrow_exception(failure);
}

/// Adds all words before the sign-out.
Task<> WordAddQueue::finish() {
    start();
    co_await until(*this, &WordAddQueue::finished, [this] { return !working_; });
}

void WordAddQueue::warnOf(const AddedWords &result) const {
    const ScanTexts texts(ui_.texts);
    if (!result.waiting.isEmpty()) ui_.warn(texts.addedLater(int(result.waiting.size())));
    if (!result.failed.isEmpty()) ui_.warn(texts.addFailed(int(result.failed.size())));
}
