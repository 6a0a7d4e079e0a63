#include "quiz_session.h"
#include "domain/quiz/build_review.h"
#include "quiz_ask_ai.h"
#include "quiz_due_count.h"
#include "quiz_moves.h"
#include "quiz_texts.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_prefill.h"

QuizSession::QuizSession(Session &session) : DailyQuiz(session) {
    connect(&reviews_, &QuizReviews::arrived, this, &QuizSession::onSaved);
    connect(&reviews_, &QuizReviews::saveFailed, this, &QuizSession::onSaveFailed);
    connect(&reviews_, &QuizReviews::superseded, this, &QuizSession::onSuperseded);
}

QVariant QuizSession::handoff() const {
    const auto scope =
        state().committing || !state().canAskAi() ? std::nullopt : buildQuizAskAiScope(state());
    if (!scope) return QVariant::fromValue(nullptr);
    return QVariant::fromValue(AssistantHandoff{state().isComplete()
            ? std::optional(QuizTexts(session_.ui.texts).report().askAiPrompt())
            : std::nullopt,
        *scope});
}

/// Whether the current card is of this kind.
bool QuizSession::asks(QuizCardKind kind) const {
    return !state().currentPrior() && state().current() && state().current()->cardType == kind;
}

void QuizSession::toggleReveal() {
    if (canContinue() && asks(QuizCardKind::Word))
        change([](auto &next) { next.revealed = !next.revealed; });
}

void QuizSession::choose(const QString &term) {
    if (!asks(QuizCardKind::Example) || state().revealed || !canContinue()) return;
    change([&](auto &next) {
        next.revealed = true;
        next.selectedTerm = term;
    });
    holdAnswer();
}

void QuizSession::submitWriting(const QString &recognized, bool correct) {
    if (!isOpen() || !asks(QuizCardKind::Writing) || state().shownVerdict()) return;
    change([&](auto &next) {
        next.writingVerdict = {.answer = next.current()->dueCard.word.term,
            .correct = correct,
            .recognized = nonEmpty(recognized)};
    });
    holdAnswer();
}

void QuizSession::setWritingVerdict(bool correct) {
    if (!isOpen() || !asks(QuizCardKind::Writing) || !state().writingVerdict) return;
    change([&](auto &next) { next.writingVerdict->correct = correct; });
    holdAnswer();
}

/// An answer counts even if the learner leaves the quiz or the program ends before the next card.
void QuizSession::holdAnswer() {
    QuizReview review{.card = state().index, .ratedAt = clock()};
    write(review, Rating(state().earnedRating()), answerOf(state()));
    reviews_.hold(review);
}

void QuizSession::timeOut(const QString &question) {
    if (!state().isTimed() || state().question() != question || !canContinue()) return;
    session_.ui.tell(QuizTexts(session_.ui.texts).timeUp());
    rateCard(QuizRating::Hard, true);
}

void QuizSession::goBack() {
    if (canContinue() && state().canGoBack()) change(stepBack);
}

void QuizSession::goForward() {
    if (!canContinue() || !state().canGoForward()) return;
    change(stepForward);
    if (state().committing) settle().detach();
}

/// Starts the rating of the current card.
QuizReviewPtr QuizSession::begin() {
    compareAfterPause();
    return std::make_shared<QuizReview>(state().index, clock());
}

/// Builds the request. A changed rating uses the time and progress of the first one.
void QuizSession::write(
    QuizReview &review, Rating rating, std::optional<ReviewSnapshot> answer) const {
    const QuizCard &card = state().cards[review.card];
    const auto id = review.request.reviewId;
    review.request =
        buildReview(card.dueCard, wireName(card.cardType), review.ratedAt, rating, answer);
    review.request.reviewId = id;
    review.request.studyDate = state().day.studyDate;
}

void QuizSession::rateCard(QuizRating::Value rating, bool timedOut) {
    if (!isOpen() || !state().current() || state().isReviewingAnswered()) return;
    const auto review = begin();
    review->timedOut = timedOut;
    write(*review, Rating(rating), answerOf(state()));
    change([&](auto &next) {
        next.ratings[next.index] = Rating(rating);
        if (review->request.snapshot) next.answers[next.index] = *review->request.snapshot;
        leaveCard(next);
    });
    dueCount_.countLocally(state().remainingCards());
    reviews_.send(review);
    reviews_.discardHeldAnswer();
    afterCard();
}

void QuizSession::selectWordRating(QuizRating::Value rating) {
    // a card that was turned yesterday still counts for that day
    const bool counts = state().revealed ? isOpen() : canContinue();
    if (!counts || !asks(QuizCardKind::Word) ||
        state().wordReviewSaveState == WordReviewSaveState::Saving)
        return;
    const bool isCorrection = state().canCorrectWordRating() && state().wordRatingEditing;
    if (state().currentRating() && !isCorrection) return;
    if (isCorrection && wordReview_->saved == Rating(rating))
        return change([](auto &next) { next.wordRatingEditing = false; });
    if (!isCorrection) wordReview_ = begin();
    write(*wordReview_, Rating(rating), {});
    change([&](auto &next) {
        next.revealed = true;
        next.ratings[next.index] = Rating(rating);
        next.editableWordIndex = next.index;
        next.wordRatingEditing = false;
        next.wordReviewSaveState = WordReviewSaveState::Saving;
    });
    dueCount_.countLocally(state().remainingCards() - 1);
    reviews_.send(wordReview_);
}

void QuizSession::chooseWordRatingAgain() {
    if (!isOpen() || !state().canCorrectWordRating() ||
        state().wordReviewSaveState != WordReviewSaveState::Saved)
        return;
    change([](auto &next) { next.wordRatingEditing = true; });
}

void QuizSession::confirmWordRating() {
    if (!isOpen() || !state().canCorrectWordRating() || state().wordRatingEditing) return;
    if (state().mustReload()) return;
    wordReview_.reset();
    change(leaveCard);
    afterCard();
}

void QuizSession::retryWordRating() {
    if (!isOpen() || !state().canCorrectWordRating() ||
        state().wordReviewSaveState != WordReviewSaveState::Failed)
        return;
    change([](auto &next) { next.wordReviewSaveState = WordReviewSaveState::Saving; });
    reviews_.send(wordReview_);
}

/// The server can be reached, so others that failed are sent as well.
void QuizSession::onSaved(const QuizReviewPtr &review, int mastered) {
    retryWordRating();
    reviews_.resend();
    const DueCard &card = state().cards[review->card].dueCard;
    const qint64 earlierReviews = card.progress.reviewCount;
    const bool wasReset = earlierReviews > 0 && review->count == 1;
    const bool ratedElsewhere = review->count > earlierReviews + 1;
    if (mastered > 0) session_.ui.say(QuizTexts(session_.ui.texts).autoMastered(card.word.term));
    if (wasReset) return rateAsNew(review);
    // the server has more words for today
    if (state().day.carriedOver) scheduleRestart(QuizActivity::BetweenCards);
    if (ratedElsewhere) shareDeck();
    change([&](auto &next) {
        next.masteredCount = std::max(next.masteredCount + mastered, 0);
        if (next.failedSaves) next.failedSaves = reviews_.failed();
        if (review == wordReview_)
            next.wordReviewSaveState =
                review->revision ? WordReviewSaveState::Saved : WordReviewSaveState::Conflict;
    });
}

/// The progress was reset on another device, so that this was the word's first rating.
void QuizSession::rateAsNew(const QuizReviewPtr &review) {
    change([&](auto &next) {
        DueCard &card = next.cards[review->card].dueCard;
        card = newCard(card.word);
    });
    write(*review, Rating(review->request.quality), review->request.snapshot);
    reviews_.send(review);
    scheduleRestart(QuizActivity::BetweenCards);
}

void QuizSession::onSaveFailed(const QuizReview &review) {
    change([&](auto &next) {
        if (review.refused && review.saved) next.ratings[review.card] = *review.saved;
        if (&review == wordReview_.get())
            next.wordReviewSaveState =
                review.refused ? WordReviewSaveState::Conflict : WordReviewSaveState::Failed;
        else if (review.refused) next.reviewReloadRequired = true;
    });
}

/// Another device has rated this card. It stays until the learner leaves it, so that the next press
/// doesn't hit another card.
void QuizSession::onSuperseded(const QuizReviewPtr &review) {
    if (review == wordReview_)
        change([](auto &next) { next.wordReviewSaveState = WordReviewSaveState::RatedElsewhere; });
    else if (!review->timedOut) session_.ui.say(QuizTexts(session_.ui.texts).otherRatingsCount());
    scheduleRestart(QuizActivity::BetweenCards);
}

void QuizSession::retryFailedSaves() {
    if (!canContinue() || !state().failedSaves || state().committing) return;
    if (state().reviewReloadRequired) return restart();
    change([](auto &next) { next.committing = true; });
    reviews_.resend();
    settle().detach();
}
