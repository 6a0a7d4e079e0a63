#include "word_detail.h"
#include "add_to_wordbook.h"
#include "common_texts.h"
#include "data/api/study_cards.h"
#include "data/api/words_api.h"
#include "data/http/api_failure.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "dialogs.h"
#include "domain/quiz/day_start.h"
#include "domain/study/study_day.h"
#include "domain/text/quelta_date.h"
#include "features/words/form/word_error.h"
#include "quiz_texts.h"
#include "routing/locations.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_prefill.h"
#include "word_add_queue.h"
#include "word_detail_texts.h"
#include "words_list.h"
#include "words_texts.h"

WordDetail::WordDetail(Session &session, const QString &id, WordListViewModel &list)
    : session_(session),
      ui_(session.ui),
      list_(&list),
      words_(session.service<WordRepository>()),
      showInfo_(session.service<WordDetailShowInfo>()),
      content_(words_, ui_),
      wordbooks_(session.service<WordbookRepository>()) {
    connect(&words_, &WordRepository::changed, this, [this](const WordResponse &word) {
        if (word.id != id_ || word == state_.word || isMastering_) return;
        change([&](auto &next) { next.word = word; });
        content_.show(word.dictionaryEntryId);  // of the corrected reading
        restartLoad();
    });
    connect(&words_, &WordRepository::copied, this,
        [this](const QString &id, const WordResponse &copy) {
            if (id != id_) return;
            id_ = copy.id;
            ui_.router.move(this, Routes::wordDetail(id_));
            wordbooks_.show(id_);
        });
    connect(&words_, &WordRepository::removed, this, [this](const QString &id) {
        if (id == id_) leave();
    });
    refreshAfter(session.service<WordbookRepository>(), &WordbookRepository::wordPoolChanged);
    connect(&list, &ViewModel::changed, this, &WordDetail::updateNeighbours);
    turnTo(id);
}

void WordDetail::show(const QString &id) {
    ui_.router.move(this, Routes::wordDetail(id));
    turnTo(id);
}

QList<WordResponse> WordDetail::listed() const {
    if (!list_) return {};
    return static_cast<const Rows<WordResponse> &>(*list_->rows()).all();
}

WordDetail::Place WordDetail::placeInList() const {
    const auto all = listed();
    const auto at = std::ranges::find(all, id_, &WordResponse::id) - all.begin();
    if (at == all.size()) return {};
    return {.word = all[at], .previousId = all.value(at - 1).id, .nextId = all.value(at + 1).id};
}

/// Loads the next words before the learner comes to them.
void WordDetail::preloadList() {
    const auto all = listed();
    const auto at = std::ranges::find(all, id_, &WordResponse::id);
    if (at != all.end() && all.end() - at < 5) list_->fetchMore();
}

/// Displays the data of the list until the word has loaded.
void WordDetail::turnTo(QString id) {
    id_ = id;
    sent_.clear();
    preloadList();
    const auto place = placeInList();
    WordDetailState next{.previousWordId = place.previousId, .nextWordId = place.nextId};
    if (place.word) {
        publishWord(*place.word, next);
        refresh();
    } else {
        reload();
    }
    wordbooks_.show(id);
}

Task<> WordDetail::load(Run) {
    const auto progress = session_.service<StudyRepository>().progress(id_);
    const WordResponse word = co_await words_.get(id_);
    const auto studied = co_await progress;
    NextReview review;
    if (studied && studied->reviewCount) review = co_await nextReview(studied->nextReview);
    WordDetailState next = state_;
    next.reviewCount = studied ? int(studied->reviewCount) : 0;
    next.daysToReview = review.days;
    next.isDue = review.isDue;
    next.leftOut = review.leftOut;
    publishWord(word, next);
    // by another device: lists still show the old meaning
    if (const auto listed = placeInList().word; listed && *listed != word)
        emit words_.changed(word);
    wordbooks_.refresh();
}

/// How many calendar days away a later study day begins. Before today's, the next one is today.
static int daysToStudyDay(Moment now, int studyDays, std::chrono::minutes dayStart) {
    const DateTime begin = nextStudyDay(now, dayStart) + std::chrono::days(studyDays - 1);
    return int(DateTime(now).local().date().daysTo(begin.local().date()));
}

/// Counts study days, since the quiz asks a word from the beginning of its day on, but only once.
/// Until the words of today are chosen, it may be any of the most urgent ones that the settings of
/// the quiz let through.
Task<WordDetail::NextReview> WordDetail::nextReview(DateTime due) {
    auto &study = session_.service<StudyRepository>();
    const QuizSettingsResponse settings = co_await study.syncSettings();
    const auto dayStart = dayStartOf(settings);
    const Moment now = momentNow();
    const int days = studyDaysBetween(now, due.moment(), dayStart);
    if (days > 0) co_return {.days = daysToStudyDay(now, days, dayStart)};
    NextReview review{.days = 0, .isDue = true};
    try {
        const QuizDeckResponse today = co_await study.quizDeck();
        if (today.completedWordIds.contains(id_))
            co_return {.days = daysToStudyDay(now, 1, dayStart)};
        QList<DueCard> asked = today.cards;
        if (!today.initialized)
            asked += co_await session_.service<QuizRepository>().due(settings.sessionSize);
        review.leftOut =
            std::ranges::none_of(asked, [&](const DueCard &card) { return card.word.id == id_; });
    } catch (const std::exception &) {}
    co_return review;
}

void WordDetail::publishWord(const WordResponse &word, WordDetailState next) {
    next.word = word;
    next.createdOn = formatQueltaDate(word.createdAt);
    next.owned = word.userId == session_.userId;
    publish(next);
    content_.show(word.dictionaryEntryId);
}

/// The neighbours stay the same while they are in the list: a word may have left it, or moved
/// within it after its reading was corrected.
void WordDetail::updateNeighbours() {
    preloadList();
    Place place = placeInList();
    for (const WordResponse &word : listed()) {
        if (word.id == state_.previousWordId) place.previousId = word.id;
        if (word.id == state_.nextWordId) place.nextId = word.id;
    }
    if (!place.word ||
        (place.previousId == state_.previousWordId && place.nextId == state_.nextWordId))
        return;
    change([&](auto &next) {
        next.previousWordId = place.previousId;
        next.nextWordId = place.nextId;
    });
}

/// Found words may be mastered already.
QString WordDetail::nextToMaster() const {
    const auto all = listed();
    const auto next = std::ranges::find(all, state_.nextWordId, &WordResponse::id);
    const auto found = std::find_if(next, all.end(), std::not_fn(&WordResponse::mastered));
    return found == all.end() ? QString() : found->id;
}

Task<> WordDetail::master(bool mastered) {
    isMastering_ = mastered;  // the page goes on to the next word
    const auto word = words_.setMastered(state_.word, mastered);
    const auto failure = co_await failureOf(word);
    isMastering_ = false;
    const WordsTexts texts(ui_.texts);
    if (failure) co_return warn(failure, mastered ? texts.masterFailed() : texts.unmasterFailed());
    restartLoad();  // it may have read the word before
    ui_.say(
        (co_await word).term + " · " + (mastered ? texts.scopeMastered() : texts.scopeActive()));
    if ((co_await word).id != id_) co_return;  // the learner has opened another word meanwhile
    if (!mastered) refresh();
    else if (const QString next = nextToMaster(); !next.isEmpty()) show(next);
    else ui_.router.close(this);
}

/// Keeps what another device has written since the form was opened.
Task<> WordDetail::send(WordFormValues values, WordFormValues before) {
    const WordResponse word = co_await words_.get(id_);
    const WordFormValues newest = convert<WordFormValues>(word);
    values = rebaseWord(values, wordEditedSince(before, sent_, newest), newest);
    sent_ += values;
    co_await words_.update(word.id,
        changesBetween(convert<CreateWordRequest>(newest), convert<CreateWordRequest>(values)));
    sent_.clear();
}

Task<> WordDetail::save(WordFormValues values, WordFormValues before) {
    const auto failure = co_await failureOf(send(values, before));
    if (!failure) {
        ui_.say(WordsTexts(ui_.texts).wordUpdated());
        emit saved();
    } else {
        warn(failure,
            isDuplicateWordError(failure) ? WordsTexts(ui_.texts).duplicateWord()
                                          : WordDetailTexts(ui_.texts).updateFailed());
    }
}

/// Outlives the page, which closes. A subscribed wordbook may have the same word, which the list
/// shows only now. Other words of the same writing were there before.
static Task<> sayDeleted(WordRepository &words, const Ui &ui, WordResponse deleted) {
    ui.say(WordsTexts(ui.texts).wordDeleted());
    try {
        const auto left = co_await words.search(deleted.term);
        const auto isSame = [&](const WordResponse &word) {
            return word.term == deleted.term && word.reading == deleted.reading;
        };
        if (std::ranges::any_of(left.words, isSame))
            ui.say(WordsTexts(ui.texts).wordDeletedButSubscribed());
    } catch (const std::exception &) {}
}

Task<> WordDetail::askAndRemove() {
    const WordsTexts texts(ui_.texts);
    const bool isShared =
        std::ranges::any_of(wordbooks_.state().wordbooks, &WordbookResponse::shared);
    const bool agreed = co_await confirm(ui_.router,
        {.title = CommonTexts(ui_.texts).delete_(),
            .message = (isShared ? texts.deleteSharedMessage() + "\n\n" : QString()) +
                texts.deleteConfirm(),
            .confirmLabel = CommonTexts(ui_.texts).delete_(),
            .iconName = "trash-2",
            .destructive = true});
    if (!agreed) co_return;
    deleting_ = true;
    session_.service<WordAddQueue>().forget(state_.word);
    const auto failure = co_await failureOf(words_.remove(id_));
    deleting_ = false;
    emit changed();
    if (failure) warn(failure, WordDetailTexts(ui_.texts).deleteFailed());
    else sayDeleted(words_, ui_, state_.word).detach();
}

/// Deleted words are already reported elsewhere. What was done without an answer has to appear.
void WordDetail::warn(std::exception_ptr failure, const QString &text) {
    if (!isNotFound(failure)) ui_.warn(failure, text);
    if (mayBeDone(failure)) refresh();
}

/// Closes the page after the word was deleted or is no longer in the learner's list.
void WordDetail::leave() {
    const WordDetailTexts texts(ui_.texts);
    ui_.say(state_.owned ? texts.wordGone() : texts.wordUnavailable());
    ui_.router.close(this);
}

void WordDetail::addToWordbook() {
    ui_.router
        .ask("Words/AddToWordbookSheet", {},
            std::make_unique<AddToWordbook>(
                words_, session_.service<WordbookRepository>(), ui_, id_))
        .detach();
}

void WordDetail::searchByTag(const QString &tag) {
    session_.service<WordsList>().search(tag);
    ui_.router.close(this);
}

QVariant WordDetail::handoff() const {
    const WordResponse &word = state_.word;
    if (word.id.isEmpty()) return {};
    return QVariant::fromValue(
        AssistantHandoff{.question = QuizTexts(ui_.texts).askAiPrompt(word.reading, word.term),
            .scope = WordScope{word.id}});
}
