#include "quiz_session.h"
#include "domain/assistant/assistant_prefill.h"
#include "domain/study/study_day.h"
#include "l10n/texts.h"
#include "quiz_ask_ai.h"
#include "quiz_due_count.h"
#include "quiz_pool.h"
#include "session.h"
#include "ui.h"
#include <QGuiApplication>
#include <QUuid>

QuizSession::QuizSession(Session &session)
    : session_(session), study_(session.the<StudyRepository>()), dueCount_(session.the<QuizDueCount>()), deck_(session), post_(session) {
    connect(&session.the<QuizPool>(), &QuizPool::changed, this, [this] { outgrown_ = true; look(); });
    connect(&study_, &StudyRepository::forgotten, this, &QuizSession::restart);
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState now) { if (now == Qt::ApplicationActive) look(); });
    session.finishFirst([this] { return finish(); });
}

Task<> QuizSession::load(Run) {
    outgrown_ = false;
    const Moment now = clock();
    co_await finish();
    QuizSessionState next = co_await deck_.build(now);
    next.deck = state().deck + 1;
    reviews_.clear();
    word_.reset();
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

/// Gives what is on its way the time to arrive, and sends what was left over.
Task<> QuizSession::finish() {
    co_await sent();
    co_await post_.sendRest();
}

/// Whether this session is still that of today, and nothing newer is about to take its place.
bool QuizSession::goesOn() {
    if (isOutdated() || !state().deck) return false;
    if (studyDayOf(clock(), state().dayStart) == state().startedOn) return true;
    restart();
    return false;
}

void QuizSession::look() {
    if (goesOn() && outgrown_ && !state().inProgress()) state().isComplete() ? refresh() : reload();
}

QVariant QuizSession::handoff() const {
    const auto scope = state().committing || !state().canAskAi() ? std::nullopt : buildQuizAskAiScope(state());
    if (!scope) return QVariant::fromValue(nullptr);
    return QVariant::fromValue(AssistantHandoff{state().isComplete() ? std::optional(session_.ui.texts.quiz().report().askAiPrompt()) : std::nullopt, *scope});
}

// --- Answers

/// Shows the card at this place.
static void turnTo(QuizSessionState &next, int index) {
    next.index = index;
    next.viewingPriorIndex = -1;
    next.revealed = next.ratings.contains(index);
    next.selectedTerm.reset();
    next.writingVerdict.reset();
}

/// The card is done with.
static void leaveCard(QuizSessionState &next) {
    turnTo(next, next.index + 1);
    next.editableWordIndex = -1;
    next.wordRatingEditing = false;
    next.wordReviewSaveState = WordReviewSaveState::Idle;
    next.committing = next.isComplete();
}

static std::optional<ReviewSnapshot> snapshotOf(const QuizSessionState &state) {
    const QuizCard &card = *state.current();
    if (card.cardType == "writing") {
        const auto verdict = state.writingVerdict.value_or(WritingVerdict());
        return ReviewSnapshot{.writing = WritingSnapshot{card.dueCard.word.term, verdict.correct, verdict.recognized}};
    }
    if (!card.quiz) return {};
    QStringList choices;
    for (const ExampleChoice &choice : card.quiz->choices) choices += choice.term;
    return ReviewSnapshot{.example = ExampleSnapshot{card.quiz->answer.term, choices, card.quiz->maskTarget, state.selectedTerm, card.quiz->example.sentence}};
}

/// Whether a card of this type is on screen.
bool QuizSession::asks(const char *cardType) const { return !state().currentPrior() && state().current() && state().current()->cardType == cardType; }

void QuizSession::toggleReveal() {
    if (goesOn() && asks("word")) change([](auto &next) { next.revealed = !next.revealed; });
}

void QuizSession::choose(const QString &term) {
    if (goesOn() && asks("example") && !state().revealed) change([&](auto &next) { next.revealed = true; next.selectedTerm = term; });
}

void QuizSession::submitWriting(const QString &recognized, bool correct) {
    if (goesOn() && asks("writing") && !state().verdict()) change([&](auto &next) { next.writingVerdict = {ifAny(recognized), correct}; });
}

void QuizSession::setWritingVerdict(bool correct) {
    if (goesOn() && asks("writing") && state().writingVerdict) change([&](auto &next) { next.writingVerdict->correct = correct; });
}

void QuizSession::timeOut(const QString &question) {
    if (state().isTimed() && state().question() == question) rate(QuizRating::Hard);
}

void QuizSession::goBack() {
    if (!goesOn() || !state().canGoBack()) return;
    change([](auto &next) {
        const int prior = next.currentPrior() ? next.viewingPriorIndex - 1 : next.index == 0 ? int(next.priorCards.size()) - 1 : -1;
        turnTo(next, prior < 0 ? next.index - 1 : next.index);
        next.viewingPriorIndex = prior;
        next.revealed = true;
    });
}

void QuizSession::goForward() {
    if (!goesOn() || !state().canGoForward()) return;
    change([](auto &next) {
        const int prior = next.currentPrior() ? next.viewingPriorIndex + 1 : -1;
        turnTo(next, next.currentPrior() ? next.index : next.index + 1);
        if (prior < 0 || prior == next.priorCards.size()) return;
        next.viewingPriorIndex = prior;
        next.revealed = true;
    });
}

// --- Ratings

/// What the server is told. A changed rating counts from the moment of the first, and from the progress before it.
void QuizSession::write(Review &review, QuizRating::Value rating, std::optional<ReviewSnapshot> snapshot) const {
    const QuizCard &card = state().cards[review.card];
    const auto id = review.request.reviewId;
    review.request = buildReview(card.dueCard, card.cardType, review.ratedAt, Rating(rating), snapshot);
    review.request.reviewId = id ? id : QUuid::createUuid().toString(QUuid::WithoutBraces);
    review.request.studyDate = state().studyDate;
}

void QuizSession::rate(QuizRating::Value rating) {
    if (!goesOn() || !state().current() || state().isReviewingAnswered()) return;
    const auto review = std::make_shared<Review>(state().deck, state().index, clock());
    const auto snapshot = snapshotOf(state());
    write(*review, rating, snapshot);
    change([&](auto &next) {
        next.ratings[next.index] = Rating(rating);
        if (snapshot) next.answers[next.index] = *snapshot;
        leaveCard(next);
    });
    dueCount_.countLocally(state().remainingCards());
    send(review);
    if (state().committing) settle().start();
}

void QuizSession::selectWordRating(QuizRating::Value rating) {
    if (!goesOn() || !asks("word") || state().wordReviewSaveState == WordReviewSaveState::Saving) return;
    const bool again = state().canCorrectWordRating() && state().wordRatingEditing;
    if (state().currentRating() && !again) return;
    if (again && word_->saved == Rating(rating)) return change([](auto &next) { next.wordRatingEditing = false; });
    if (!again) word_ = std::make_shared<Review>(state().deck, state().index, clock());
    write(*word_, rating);
    change([&](auto &next) {
        next.revealed = true;
        next.ratings[next.index] = Rating(rating);
        next.editableWordIndex = next.index;
        next.wordRatingEditing = false;
        next.wordReviewSaveState = WordReviewSaveState::Saving;
    });
    dueCount_.countLocally(state().remainingCards() - 1);
    send(word_);
}

void QuizSession::chooseWordRatingAgain() {
    const bool saved = state().canCorrectWordRating() && state().wordReviewSaveState == WordReviewSaveState::Saved;
    if (goesOn() && saved) change([](auto &next) { next.wordRatingEditing = true; });
}

void QuizSession::confirmWordRating() {
    const auto save = state().wordReviewSaveState;
    if (!goesOn() || !state().canCorrectWordRating() || state().wordRatingEditing) return;
    if (save != WordReviewSaveState::Saved && save != WordReviewSaveState::Saving) return;
    word_.reset();
    change(leaveCard);
    if (state().committing) settle().start();
}

void QuizSession::retryWordRating() {
    if (!goesOn() || !state().canCorrectWordRating() || state().wordReviewSaveState != WordReviewSaveState::Failed) return;
    change([](auto &next) { next.wordReviewSaveState = WordReviewSaveState::Saving; });
    send(word_);
}

// --- Saving

void QuizSession::send(const ReviewPtr &review) {
    if (!reviews_.contains(review)) reviews_ += review;
    review->failed = false;
    review->sending = deliver(review);
}

Task<> QuizSession::deliver(ReviewPtr review) {
    std::optional<RecordReviewResponse> answer;
    std::exception_ptr failure;
    try {
        answer = co_await post_.send(review->request, review->revision);
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    if (review->deck != state().deck) co_return;
    if (answer) accept(*review, *answer);
    else miss(*review, !isReplayableIdentifiedReviewFailure(failure));
}

void QuizSession::accept(Review &review, const RecordReviewResponse &answer) {
    const bool first = std::ranges::none_of(reviews_, [](const ReviewPtr &each) { return each->saved.has_value(); });
    const int mastered = answer.autoMastered - std::exchange(review.autoMastered, answer.autoMastered);
    review.revision = answer.reviewId == review.request.reviewId ? answer.revision : std::nullopt;
    review.saved = Rating(review.request.quality);
    if (first) askStreak(streaks_.start()).start();
    change([&](auto &next) {
        next.masteredCount = std::max(next.masteredCount + mastered, 0);
        if (&review == word_.get()) next.wordReviewSaveState = review.revision ? WordReviewSaveState::Saved : WordReviewSaveState::Conflict;
    });
}

/// What the server refuses is over. Anything else can be tried again.
void QuizSession::miss(Review &review, bool refused) {
    review.failed = true;
    review.refused = refused;
    change([&](auto &next) {
        if (refused && review.saved) next.ratings[review.card] = *review.saved;
        if (&review == word_.get()) next.wordReviewSaveState = refused ? WordReviewSaveState::Conflict : WordReviewSaveState::Failed;
        else if (refused) next.reviewReloadRequired = true;
    });
}

void QuizSession::resend() {
    for (const ReviewPtr &review : QList(reviews_))
        if (review->failed && !review->refused) send(review);
}

/// Waits until nothing is on its way.
Task<> QuizSession::sent() {
    for (const ReviewPtr &review : QList(reviews_)) co_await *review->sending;
}

/// The last card is answered: waits for all ratings, and tries once more what has failed.
Task<> QuizSession::settle() {
    const int deck = state().deck;
    co_await sent();
    resend();
    co_await sent();
    if (deck != state().deck) co_return;
    dueCount_.refresh();
    change([&](auto &next) {
        next.committing = false;
        next.failedSaves = int(std::ranges::count_if(reviews_, [](const ReviewPtr &each) { return each->failed; }));
    });
}

void QuizSession::retryFailedSaves() {
    if (!goesOn() || !state().failedSaves || state().committing) return;
    if (state().reviewReloadRequired) return restart();
    change([](auto &next) { next.committing = true; });
    resend();
    settle().start();
}
