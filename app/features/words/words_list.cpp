#include "words_list.h"
#include "core/waiting.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/words/find_words.h"
#include "session.h"
#include "ui.h"
#include "ways_to_add.h"
#include "word_add_queue.h"
#include "words_texts.h"
#include <QGuiApplication>
#include <QWindow>

using namespace std::chrono_literals;

WordsList::WordsList(Session &session)
    : words_(session.service<WordRepository>()),
      api_(session.api),
      surveys_(session.service<Surveys>()),
      adding_(session.service<WordAddQueue>()),
      ui_(session.ui) {
    connect(&words_, &WordRepository::added, this, &WordsList::showAdded);
    connect(&words_, &WordRepository::changed, this,
        [this](const WordResponse &word) { take(word.id, word); });
    connect(&words_, &WordRepository::copied, this, &WordsList::take);
    connect(&words_, &WordRepository::removed, this, [this](const QString &id) {
        const auto word = std::ranges::find(loaded(), id, &WordResponse::id);
        const QString term = word == loaded().end() ? QString() : word->term;
        remove(id);
        if (term.isEmpty()) refresh();
        else replaceDeleted(term).detach();
    });
    connect(&adding_, &WordAddQueue::finished, this, [this] { chosenWhileAdding_ = false; });
    const auto &wordbooks = session.service<WordbookRepository>();
    connect(&wordbooks, &WordbookRepository::wordPoolChanged, this, &WordsList::showNew);
    connect(&wordbooks, &WordbookRepository::subscriptionChanged, this,
        [this](const QString &, bool subscribed) {
            if (subscribed) showAdded();
        });
}

void WordsList::choose(const std::function<void(WordListOptions &next)> &edit) {
    reload();
    edit(options_);
    chosenWhileAdding_ = adding_.isWorking();
    emit changed();
}

/// A subscribed wordbook may have the same word. Otherwise, nothing needs to be loaded again.
Task<> WordsList::replaceDeleted(QString term) {
    try {
        const auto found = co_await words_.search(term);
        if (std::ranges::find(found.words, term, &WordResponse::term) != found.words.end())
            refresh();
    } catch (const std::exception &) {
        // the next time
    }
}

/// An earlier search, or the list of mastered words, would hide what the learner has just added.
/// But they may look for others while a long text is being added.
void WordsList::showAdded() {
    if (options_.query.isEmpty() && options_.scope == WordListScope::Active) showNew();
    else if (chosenWhileAdding_) refresh();
    else setScope(WordListScope::Active);
}

/// There are new words, which an earlier search without results would hide.
void WordsList::showNew() {
    if (!empty()) refresh();
    else if (options_.query.isEmpty()) reload();
    else search({});
}

/// After a while the list stays as it is, since its rows would move under the pointer.
Task<> WordsList::catchUp(Run) {
    const auto asked = ask(pageSize(), 0);
    try {
        if (!co_await waitWithTimeout(*this, 500ms, asked)) co_return;
        const WordListResponse now = co_await asked;
        if (now.totalCount != total() ||
            now.words != loaded().first(std::min(now.words.size(), loaded().size())))
            refresh();
    } catch (const std::exception &) {
        // the next time
    }
}

/// Updates the row with this ID. Moves the word between the scopes when its mastered state changes;
/// a search finds both.
void WordsList::take(const QString &id, const WordResponse &word) {
    const auto known = std::ranges::find(loaded(), id, &WordResponse::id);
    if (known == loaded().end()) {
        if (word.mastered == (options_.scope == WordListScope::Mastered)) refresh();
        else restartLoad();
        return;
    }
    // a subscribed wordbook may have the same word, or the one that this was
    if (std::tie(id, known->term, known->reading) != std::tie(word.id, word.term, word.reading))
        refresh();
    const bool found = !options_.query.isEmpty() && !leaving_.contains(id);
    if (!found && known->mastered != word.mastered) {
        remove(id);
        return;
    }
    QList<WordResponse> next = loaded();
    std::ranges::replace(next, id, word, &WordResponse::id);
    edit(next, total_);
}

Task<WordListResponse> WordsList::ask(int limit, int offset) {
    const auto scope = options_.query.isEmpty() ? options_.scope : int(WordListScope::All);
    return words_.list(WordListScope::Value(scope), WordSort::Value(options_.sort), limit, offset);
}

bool WordsList::needsAll() const {
    return !options_.query.isEmpty() && !isSearchedByServer(options_.query);
}

Task<WordsList::Page> WordsList::fetch(int offset, int wanted) {
    if (isSearchedByServer(options_.query)) {
        const auto found =
            co_await findWords(words_, api_, options_.query, WordSort::Value(options_.sort));
        co_return {found, int(found.size())};
    }
    const auto page = co_await ask(wanted, offset);
    co_return {page.words, page.totalCount};
}

QList<WordResponse> WordsList::visible(const QList<WordResponse> &loaded) const {
    QList<WordResponse> staying = loaded;
    if (!leaving_.isEmpty())
        staying.removeIf([this](const WordResponse &word) { return leaving_.contains(word.id); });
    if (needsAll()) staying = WordSearch(options_.query).matching(staying);
    return staying;
}

Task<> WordsList::countBoth(Run) {
    const auto active = words_.count(WordListScope::Active),
               mastered = words_.count(WordListScope::Mastered);
    try {
        const int learning = co_await active, known = co_await mastered;
        change([=](auto &next) {
            next.activeCount = learning;
            next.masteredCount = known;
        });
    } catch (const std::exception &) {
        // unknown
    }
}

static void sayMarkFailed(const Ui &ui, bool mastered) {
    const WordsTexts texts(ui.texts);
    ui.say(mastered ? texts.masterFailed() : texts.unmasterFailed());
}

/// Sends what earlier sessions have left.
void beginMarkingWords(Session &session) {
    auto &words = session.service<WordRepository>();
    QObject::connect(&words, &WordRepository::markRejected, &words,
        [&ui = session.ui](bool mastered) { sayMarkFailed(ui, mastered); });
    words.canTell = [] {
        return std::ranges::any_of(QGuiApplication::topLevelWindows(), &QWindow::isVisible);
    };
    session.runBeforeSignOut([&words] { return words.sendMarks(); });
    words.sendMarks().detach();
}

void WordsList::setMastered(const QString &id, bool mastered) {
    const auto word = std::ranges::find(loaded(), id, &WordResponse::id);
    if (word != loaded().end() && !leaving_.contains(id)) mark(*word, mastered).detach();
}

/// Removes the word at once, and restores it if the server refuses.
Task<> WordsList::mark(WordResponse word, bool mastered) {
    leaving_ += word.id;
    arrange();
    const auto failure = co_await failureOf(words_.setMastered(word, mastered));
    leaving_ -= word.id;
    arrange();
    if (failure) {
        sayMarkFailed(ui_, mastered);
        co_return;
    }
    const WordsTexts texts(ui_.texts);
    ui_.tell(word.term + " · " + (mastered ? texts.scopeMastered() : texts.scopeActive()));
    if (!empty()) co_return;
    if (options_.query.isEmpty()) count();
    else search({});  // it would still be found
}

void WordsList::add() { askHowToAdd(*this, ui_).detach(); }
