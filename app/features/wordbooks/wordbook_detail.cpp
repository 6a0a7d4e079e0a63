#include "wordbook_detail.h"
#include "core/router.h"
#include "core/waiting.h"
#include "data/api/word.h"
#include "dialogs.h"
#include "domain/words/word_search.h"
#include "routing/locations.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_prefill.h"
#include "wordbook_failures.h"
#include "wordbook_import_args.h"
#include "wordbooks_texts.h"

using namespace std::chrono_literals;

WordbookDetail::WordbookDetail(Session &session, const QString &id, const WordbookResponse &known)
    : id_(id),
      userId_(session.userId),
      wordbooks_(session.service<WordbookRepository>()),
      ui_(session.ui),
      form_(wordbooks_, ui_) {
    connect(&form_, &WordbookForm::saved, this, &WordbookDetail::stopEditing);
    auto &words = session.service<WordRepository>();
    follow(words);
    // an own word shares its progress with that of somebody else's wordbook
    connect(&words, &WordRepository::changed, this, [this] {
        if (!state_.owned) refresh();
    });
    connect(&wordbooks_, &WordbookRepository::wordsAdded, this, [this](const QString &id) {
        if (id == id_) showLearning();
    });
    connect(&wordbooks_, &WordbookRepository::wordsChanged, this, [this](const QString &id) {
        if (id == id_) empty() ? reload() : refresh();
    });
    // words of others may have been copied; ending the subscription here closes the page
    connect(&wordbooks_, &WordbookRepository::wordPoolChanged, this, [this] {
        if (!busy()) refresh();
    });
    connect(&wordbooks_, &WordbookRepository::removed, this, [this](const QString &id) {
        if (id == id_) leave();
    });
    connect(
        &wordbooks_, &WordbookRepository::changed, this, [this](const WordbookResponse &wordbook) {
            if (wordbook.id != id_ || wordbook == state_.wordbook) return;
            change([&](auto &next) { next.wordbook = wordbook; });
            restartLoad();
        });
    if (known.id == id) publishWordbook(known);
}

void WordbookDetail::publishWordbook(const WordbookResponse &wordbook) {
    if (status() == Loading) total_ = wordbook.wordCount;
    change([&](auto &next) {
        next.wordbook = wordbook;
        next.owned = wordbook.userId == userId_;
    });
}

/// New words are not mastered yet, and an earlier search would hide them.
void WordbookDetail::showLearning() {
    reload();  // from the top, without all rows that a search has needed
    choose([](auto &next) {
        next.scope = WordListScope::Active;
        next.query.clear();
    });
}

/// Closes the page after the wordbook was deleted or is no longer shared.
void WordbookDetail::leave() {
    const WordbooksTexts texts(ui_.texts);
    ui_.say(state_.owned ? texts.wordbookGone() : texts.wordbookUnavailable());
    ui_.router.close(this);
}

Task<WordbookDetail::Page> WordbookDetail::fetch(int offset, int wanted) {
    const bool mayBeShared = offset == 0 && !state_.owned;
    const auto subscribed = mayBeShared ? std::optional(wordbooks_.subscribed()) : std::nullopt;
    const auto words = wordbooks_.words(id_, wanted, offset);
    const auto wordbook = offset == 0 ? std::optional(co_await wordbooks_.get(id_)) : std::nullopt;
    const WordListResponse page = co_await words;
    if (wordbook && *wordbook != state_.wordbook) {
        publishWordbook(*wordbook);
        emit wordbooks_.changed(*wordbook);  // by another device: lists still show the old name
    }
    const auto isThis = [this](const WordbookResponse &each) { return each.id == id_; };
    if (subscribed && !state_.owned &&
        std::ranges::none_of((co_await *subscribed).wordbooks, isThis))
        co_await showOffer();
    co_return {page.words, page.totalCount};
}

/// Without a subscription, which may have ended on another device, the learner can subscribe or
/// copy. Whoever has left meanwhile is asked when they come back.
Task<> WordbookDetail::showOffer() {
    for (const SharedWordbookResponse &offered : (co_await wordbooks_.shared()).wordbooks) {
        if (offered.id != id_ || ui_.router.location() != Routes::wordbookDetail(id_)) continue;
        ui_.router.close(this);
        ui_.router.push(
            Routes::wordbookImport(id_), QVariant::fromValue(WordbookImportArgs{offered}));
        co_return;
    }
}

QList<WordResponse> WordbookDetail::visible(const QList<WordResponse> &loaded) const {
    QList<WordResponse> shown;
    for (const auto &word : loaded)
        if (!options_.query.isEmpty() ||
            word.mastered == (options_.scope == WordListScope::Mastered))
            shown += word;
    if (options_.sort == WordSort::Alphabetical) shown = inAlphabeticalOrder(shown);
    return WordSearch(options_.query).matching(shown);
}

QVariant WordbookDetail::countOf(bool mastered) const {
    return loaded().size() < total()
        ? QVariant::fromValue(nullptr)
        : QVariant(int(std::ranges::count(loaded(), mastered, &WordResponse::mastered)));
}

void WordbookDetail::count() {
    counting_ = true;
    fetchMore();
}

QVariant WordbookDetail::handoff() const {
    return state_.wordbook.id.isEmpty()
        ? QVariant::fromValue(nullptr)
        : QVariant::fromValue(AssistantHandoff{.scope = WordbookScope{id_}});
}

/// Loads the changes of other devices first, unless that takes long.
Task<> WordbookDetail::openForm() {
    const auto newest = wordbooks_.get(id_);
    const auto failure = failureOf(newest);
    if (co_await waitWithTimeout(*this, 1s, failure) && !co_await failure)
        publishWordbook(co_await newest);
    if (std::exchange(editing_, true)) co_return;
    form_.edit(state_.wordbook);
    emit editingChanged();
}

Task<> WordbookDetail::endSubscription() {
    const WordbooksTexts texts(ui_.texts);
    const bool agreed = co_await confirm(ui_.router,
        {.title = texts.unsubscribe(),
            .message = texts.unsubscribeConfirm(),
            .confirmLabel = texts.unsubscribe(),
            .iconName = "log-out"});
    if (!agreed) co_return;
    const auto failure = co_await failureOf(wordbooks_.unsubscribe(id_));
    if (failure)
        co_return ui_.warn(
            failure, wordbookErrorMessage(ui_.texts, failure, texts.unsubscribeFailed()));
    ui_.say(texts.unsubscribeSuccess());
    ui_.router.close(this);
}
