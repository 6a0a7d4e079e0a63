#include "quiz_session.h"
#include "data/repositories/word_repository.h"
#include "domain/quiz/build_review.h"
#include "domain/study/study_day.h"
#include "quiz_ask_ai.h"
#include "quiz_due_count.h"
#include "quiz_moves.h"
#include "quiz_source_observer.h"
#include "quiz_texts.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_prefill.h"
#include "word_detail_texts.h"
#include <QUuid>

using namespace std::chrono_literals;

QuizSession::QuizSession(Session &session)
    : session_(session),
      study_(session.service<StudyRepository>()),
      dueCount_(session.service<QuizDueCount>()),
      deck_(session),
      reviews_(session) {
    connect(&session.service<QuizSourceObserver>(), &QuizSourceObserver::changed, this, [this] {
        outgrown_ = true;
        renew();
    });
    // meanings come in the learner's language
    connect(&session.ui.texts, &Texts::changed, this, &QuizSession::buildAnew);
    const auto &words = session.service<WordRepository>();
    connect(&words, &WordRepository::removed, this, &QuizSession::passOver);
    connect(&words, &WordRepository::changed, this,
        [this](const WordResponse &word) { change([&](auto &next) { takeOver(next, word); }); });
    connect(&study_, &StudyRepository::settingsChanged, this,
        [this](const QuizSettingsResponse &settings) {
            change([&](auto &next) { next.nextLimit = settings.timeLimitSeconds; });
        });
    connect(&study_, &StudyRepository::forgotten, this, [this] {
        reviews_.forget();
        restart();
    });
    connect(this, &ViewModel::failed, this, [this] { outgrown_ = true; });
    connect(&reviews_, &QuizReviews::arrived, this, &QuizSession::noteArrival);
    connect(&reviews_, &QuizReviews::missed, this, &QuizSession::noteMiss);
    connect(&reviews_, &QuizReviews::superseded, this, &QuizSession::restart);
    // its card was answered already: only a new session counts without it
    connect(&reviews_, &QuizReviews::withdrawn, this, [this](const QuizReview &review) {
        if (state().ratings.contains(review.card)) restart();
    });
    session.runBeforeSignOut([this] { return reviews_.sendRest(); });
}

/// Ratings that were left over go out first. Where nobody takes them, the quiz opens without their
/// words.
Task<> QuizSession::load(Run) {
    outgrown_ = false;
    const Moment now = clock();
    co_await waitWithTimeout(*this, 2s, reviews_.sendRest());
    const auto seen = state().current() ? std::optional(*state().current()) : std::nullopt;
    QuizSessionState next = co_await deck_.build(now, reviews_.unsent(), seen);
    next.deck = state().deck + 1;
    reviews_.forget();
    word_.reset();
    studied_ = false;
    compared_ = now;
    publish(next);
    askStreak(streaks_.start()).start();
}

Task<> QuizSession::askStreak(Run) {
    try {
        streak_ = co_await study_.streakDays();
        emit changed();
    } catch (const std::exception &) {
        // It only adorns the page.
    }
}

/// Both days are told by the device's clock: a wrong one does no harm.
bool QuizSession::isToday() const {
    return studyDayOf(clock(), state().dayStart) == state().startedOn;
}

/// Whether the learner can turn to another question. On a new day that is one of a new session.
bool QuizSession::goesOn() {
    if (!isOpen()) return false;
    if (!isToday()) startDay();
    return !isOutdated();
}

/// What is answered already is rated first, and counts for the day on which it was asked.
void QuizSession::startDay() {
    if (state().isAnswered()) compared_ = {};  // the rating looks again
    else restart();
}

void QuizSession::look() {
    if (isOutdated() || !state().deck) return;
    if (!isToday()) startDay();
    else renew();
    if (!isOutdated() && !state().isComplete()) compare(comparisons_.start()).start();
}

/// Whoever has begun goes on undisturbed.
void QuizSession::renew() {
    if (outgrown_ && !isOutdated() && !state().inProgress()) buildAnew();
}

/// A report stays in sight meanwhile, but no card is rated any more.
void QuizSession::buildAnew() {
    if (state().deck) state().isComplete() ? refresh() : restart();
}

/// Begins anew when another device, or another window, has asked what is still to come here.
Task<> QuizSession::compare(Run) {
    const int deck = state().deck;
    compared_ = clock();
    QuizDeckResponse now;
    try {
        now = co_await reviews_.compare();
    } catch (const std::exception &) {
        co_return;  // the next time tells
    }
    // after another day began there, as when it begins earlier, nothing tells what is rated here
    const bool sameDay = localDateString(now.studyDate.date()) == state().studyDate;
    if (deck != state().deck || isOutdated()) co_return;
    if (!sameDay) startDay();
    else if (state().asksAny(now.completedWordIds)) restart();
}

void QuizSession::passOver(const QString &wordId) {
    if (isOutdated() || state().isComplete()) return;
    if (state().canCorrectWordRating() && state().current()->dueCard.word.id == wordId) {
        const WordDetailTexts texts = session_.ui.texts.wordDetail();
        const bool owned = state().current()->dueCard.word.userId == session_.userId;
        session_.ui.say(owned ? texts.wordGone() : texts.wordUnavailable());
    }
    reviews_.forget(wordId);
    change([&](auto &next) { leaveOut(next, wordId); });
    if (!state().total()) restart();
    else if (state().committing) settle().start();
}

QVariant QuizSession::handoff() const {
    const auto scope =
        state().committing || !state().canAskAi() ? std::nullopt : buildQuizAskAiScope(state());
    if (!scope) return QVariant::fromValue(nullptr);
    return QVariant::fromValue(AssistantHandoff{state().isComplete()
            ? std::optional(session_.ui.texts.quiz().report().askAiPrompt())
            : std::nullopt,
        *scope});
}

/// Whether a card of this type is on screen.
bool QuizSession::asks(const char *cardType) const {
    return !state().currentPrior() && state().current() && state().current()->cardType == cardType;
}

void QuizSession::toggleReveal() {
    if (goesOn() && asks("word")) change([](auto &next) { next.revealed = !next.revealed; });
}

void QuizSession::choose(const QString &term) {
    if (isOpen() && asks("example") && !state().revealed)
        change([&](auto &next) {
            next.revealed = true;
            next.selectedTerm = term;
        });
}

void QuizSession::submitWriting(const QString &recognized, bool correct) {
    if (isOpen() && asks("writing") && !state().verdict())
        change([&](auto &next) { next.writingVerdict = {ifAny(recognized), correct}; });
}

void QuizSession::setWritingVerdict(bool correct) {
    if (isOpen() && asks("writing") && state().writingVerdict)
        change([&](auto &next) { next.writingVerdict->correct = correct; });
}

void QuizSession::timeOut(const QString &question) {
    if (state().isTimed() && state().question() == question && goesOn()) rate(QuizRating::Hard);
}

void QuizSession::goBack() {
    if (goesOn() && state().canGoBack()) change(stepBack);
}

void QuizSession::goForward() {
    if (goesOn() && state().canGoForward()) change(stepForward);
}

/// The card on screen is rated. After a while the learner may come from another device.
QuizReviewPtr QuizSession::begin() {
    if (isToday() && (shared_ || clock() - compared_ > 1min)) compare(comparisons_.start()).start();
    return std::make_shared<QuizReview>(state().index, clock());
}

/// Words what the server is told. A changed rating counts from the moment of the first, and from
/// the progress before it.
void QuizSession::write(QuizReview &review, QuizRating::Value rating) const {
    const QuizCard &card = state().cards[review.card];
    const auto id = review.request.reviewId;
    review.request =
        buildReview(card.dueCard, card.cardType, review.ratedAt, Rating(rating), answerOf(state()));
    review.request.reviewId = id ? id : QUuid::createUuid().toString(QUuid::WithoutBraces);
    review.request.studyDate = state().studyDate;
}

void QuizSession::rate(QuizRating::Value rating) {
    if (!isOpen() || !state().current() || state().isReviewingAnswered()) return;
    const auto review = begin();
    write(*review, rating);
    change([&](auto &next) {
        next.ratings[next.index] = Rating(rating);
        if (review->request.snapshot) next.answers[next.index] = *review->request.snapshot;
        leaveCard(next);
    });
    dueCount_.countLocally(state().remainingCards());
    reviews_.send(review);
    leave();
}

/// The card on screen is done with. After the last one comes the day's report.
void QuizSession::leave() {
    if (state().committing) settle().start();
    else if (!isToday()) startDay();
}

void QuizSession::selectWordRating(QuizRating::Value rating) {
    if (!isOpen() || !asks("word") || state().wordReviewSaveState == WordReviewSaveState::Saving)
        return;
    const bool again = state().canCorrectWordRating() && state().wordRatingEditing;
    if (state().currentRating() && !again) return;
    if (again && word_->saved == Rating(rating))
        return change([](auto &next) { next.wordRatingEditing = false; });
    if (!again) word_ = begin();
    write(*word_, rating);
    change([&](auto &next) {
        next.revealed = true;
        next.ratings[next.index] = Rating(rating);
        next.editableWordIndex = next.index;
        next.wordRatingEditing = false;
        next.wordReviewSaveState = WordReviewSaveState::Saving;
    });
    dueCount_.countLocally(state().remainingCards() - 1);
    reviews_.send(word_);
}

void QuizSession::chooseWordRatingAgain() {
    if (!isOpen() || !state().canCorrectWordRating() ||
        state().wordReviewSaveState != WordReviewSaveState::Saved)
        return;
    change([](auto &next) { next.wordRatingEditing = true; });
}

void QuizSession::confirmWordRating() {
    const auto save = state().wordReviewSaveState;
    if (!isOpen() || !state().canCorrectWordRating() || state().wordRatingEditing) return;
    if (save != WordReviewSaveState::Saved && save != WordReviewSaveState::Saving) return;
    word_.reset();
    change(leaveCard);
    leave();
}

void QuizSession::retryWordRating() {
    if (!isOpen() || !state().canCorrectWordRating() ||
        state().wordReviewSaveState != WordReviewSaveState::Failed)
        return;
    change([](auto &next) { next.wordReviewSaveState = WordReviewSaveState::Saving; });
    reviews_.send(word_);
}

void QuizSession::noteArrival(const QuizReview &review, int mastered) {
    if (!std::exchange(studied_, true)) askStreak(streaks_.start()).start();
    if (review.count > state().cards[review.card].dueCard.progress.reviewCount + 1) {
        shared_ = true;
        look();
    }
    change([&](auto &next) {
        next.masteredCount = std::max(next.masteredCount + mastered, 0);
        if (&review == word_.get())
            next.wordReviewSaveState =
                review.revision ? WordReviewSaveState::Saved : WordReviewSaveState::Conflict;
    });
}

void QuizSession::noteMiss(const QuizReview &review) {
    change([&](auto &next) {
        if (review.refused && review.saved) next.ratings[review.card] = *review.saved;
        if (&review == word_.get())
            next.wordReviewSaveState =
                review.refused ? WordReviewSaveState::Conflict : WordReviewSaveState::Failed;
        else if (review.refused) next.reviewReloadRequired = true;
    });
}

/// The last card is answered: waits for all ratings, and tries once more what has failed.
Task<> QuizSession::settle() {
    const int deck = state().deck;
    co_await reviews_.sent();
    reviews_.resend();
    co_await reviews_.sent();
    if (deck != state().deck) co_return;
    dueCount_.refresh();
    change([&](auto &next) {
        next.committing = false;
        next.failedSaves = reviews_.failed();
    });
}

void QuizSession::retryFailedSaves() {
    if (!goesOn() || !state().failedSaves || state().committing) return;
    if (state().reviewReloadRequired) return restart();
    change([](auto &next) { next.committing = true; });
    reviews_.resend();
    settle().start();
}
