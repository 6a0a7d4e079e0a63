#include "quiz_session.h"
#include "core/waiting.h"
#include "data/repositories/word_repository.h"
#include "domain/quiz/build_review.h"
#include "domain/quiz/day_start.h"
#include "domain/study/study_day.h"
#include "native/screen_reader.h"
#include "quiz_ask_ai.h"
#include "quiz_due_count.h"
#include "quiz_moves.h"
#include "quiz_source_observer.h"
#include "quiz_texts.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_prefill.h"
#include "word_detail_texts.h"

using namespace std::chrono_literals;

QuizSession::QuizSession(Session &session)
    : session_(session),
      study_(session.service<StudyRepository>()),
      dueCount_(session.service<QuizDueCount>()),
      deck_(session),
      reviews_(session),
      streak_(session) {
    connect(&session.service<QuizSourceObserver>(), &QuizSourceObserver::changed, this,
        [this] { scheduleRestart(QuizActivity::None); });
    // meanings depend on the language
    connect(&session.ui.texts, &Texts::changed, this,
        [this] { scheduleRestart(QuizActivity::LookingBack); });
    const auto &words = session.service<WordRepository>();
    connect(&words, &WordRepository::removed, this, &QuizSession::skipDeleted);
    connect(&words, &WordRepository::changed, this,
        [this](const WordResponse &word) { update(word.id, word); });
    connect(&words, &WordRepository::copied, this, &QuizSession::update);
    connect(&study_, &StudyRepository::settingsChanged, this, &QuizSession::follow);
    connect(&session.service<ScreenReaderStatus>(), &ScreenReaderStatus::changed, this, [this] {
        if (state().settings.writingQuizRatio) scheduleRestart(QuizActivity::BetweenCards);
    });
    connect(&study_, &StudyRepository::forgotten, this, [this] {
        reviews_.reset();
        restart();
    });
    connect(this, &ViewModel::failed, this, [this] { interrupts_ = QuizActivity::None; });
    connect(&streak_, &QuizStreak::changed, this, &ViewModel::changed);
    connect(&reviews_, &QuizReviews::arrived, this, &QuizSession::onSaved);
    connect(&reviews_, &QuizReviews::saveFailed, this, &QuizSession::onSaveFailed);
    connect(&reviews_, &QuizReviews::superseded, this, &QuizSession::onSuperseded);
    // its card stays in the totals until the report
    connect(&reviews_, &QuizReviews::withdrawn, this, [this](const QuizReview &review) {
        if (!state().ratings.contains(review.card)) return;
        sayWithdrawn(state().cards[review.card]);
        scheduleRestart(QuizActivity::None);
    });
    session.runBeforeSignOut([this] { return reviews_.sendPending(); });
}

/// Sends the ratings of earlier sessions first, since they decide what is asked today. A refresh
/// keeps the card that the learner is looking at. Without a connection, the quiz continues with the
/// cards it has, after one that can only be reloaded.
Task<> QuizSession::load(Run) {
    if (!isBeingReplaced() && state().activity() > QuizActivity::LookingBack)
        co_return co_await translateCard();
    interrupts_.reset();
    const Moment now = clock();
    const auto sending = reviews_.sendPending();
    for (qsizetype before = -1; !sending.settled() && before != reviews_.unsent().size();) {
        before = reviews_.unsent().size();
        co_await waitWithTimeout(*this, 2s, sending);
    }
    const auto deck = co_await nextDeck(now);
    if (!deck && isToday()) {
        if (state().mustReload()) leaveUnsavedWord();
        announce();
        for (const QuizCard &card : QList(state().cards)) skipIfMastered(card.dueCard.word);
        co_return;
    }
    QuizSessionState next = deck ? *deck : restOn(today(), state());
    next.sessionNumber = state().sessionNumber + 1;
    const bool hadCards = !state().isComplete(),
               isNewDay = hadCards && next.day.studyDate > state().day.studyDate;
    reviews_.reset();
    wordReview_.reset();
    comparedAt_ = now;
    publish(next);
    if (next.sessionNumber > 1 && (hadCards || !next.isComplete())) emit cardsReplaced();
    dueCount_.countLocally(state().remainingCards());
    streak_.refresh();
    if (isNewDay) session_.ui.say(QuizTexts(session_.ui.texts).newDay());
}

/// The cards of today. None if the server doesn't respond and there are others left.
Task<std::optional<QuizSessionState>> QuizSession::nextDeck(Moment now) {
    const auto seen = state().current() ? std::optional(*state().current()) : std::nullopt;
    const auto deck = deck_.build(decks_.start(), now, reviews_.unsent(), seen);
    if (state().isComplete()) co_return co_await deck;
    co_await waitWithTimeout(*this, 5s, deck);
    try {
        if (deck.settled()) co_return co_await deck;
    } catch (const std::exception &) {
        // compared again later
    }
    decks_.cancel();  // it would choose words although others are being rated meanwhile
    co_return std::nullopt;
}

Task<> QuizSession::translateCard() {
    if (!state().current()) co_return;
    const QString question = state().question();
    const QuizCard card = co_await deck_.translated(*state().current());
    if (question == state().question()) change([&](auto &next) { next.cards[next.index] = card; });
}

/// The study day by the device's clock.
QString QuizSession::today() const { return studyDayOf(clock(), dayStartOf(state().settings)); }

/// Starts a new session as soon as that interrupts nothing beyond `most`.
void QuizSession::scheduleRestart(QuizActivity most) {
    interrupts_ = std::max(interrupts_, std::optional(most));
    restartIfDue();
}

/// Keeps the report visible, but ends the rating of cards.
void QuizSession::restartIfDue() {
    const bool isDue = interrupts_ && state().activity() <= *interrupts_;
    if (!isDue || !state().sessionNumber || isBeingReplaced()) return;
    if (state().isComplete() && isToday()) refresh();
    else restart();
}

/// An answered card is rated first, which counts for its original day.
void QuizSession::startNewDay() { scheduleRestart(QuizActivity::Correcting); }

/// Whether the current session may continue. Starts a new one on a new day.
bool QuizSession::canContinue() {
    if (!isOpen()) return false;
    if (!isToday()) startNewDay();
    return !isBeingReplaced();
}

/// Starts a new session on a new day or after relevant changes, and skips cards that were answered
/// on another device.
void QuizSession::catchUp() {
    if (isBeingReplaced() || !state().sessionNumber) return;
    streak_.refresh();
    followOtherDevices().detach();
    if (!isToday()) startNewDay();
    else restartIfDue();
    if (isBeingReplaced() || state().committing) return;
    if (!state().isComplete()) compare(comparisons_.start()).detach();
    else if (state().shortOfDayTarget()) refresh();  // words may have been added elsewhere
    else if (!state().failedSaves) updateReport(comparisons_.start()).detach();
}

/// Another device may have sent ratings of today since. The page stays as it is otherwise.
Task<> QuizSession::updateReport(Run) {
    const int number = state().sessionNumber;
    try {
        const auto stats = statsOf(state().day.studyDate, co_await study_.recentDailyStats(1));
        if (stats && number == state().sessionNumber)
            change([&](auto &next) { next.day.finalStats = stats; });
    } catch (const std::exception &) {
        // asked again when the report is shown again
    }
}

/// The server decides whether the day has begun, since the device's clock may be minutes ahead.
void QuizSession::timePassed() {
    const bool canRestart = state().sessionNumber && !isBeingReplaced() &&
        state().activity() <= QuizActivity::BetweenCards;
    if (canRestart && today() != state().day.studyDate && clock() - comparedAt_ > 1min)
        compare(comparisons_.start()).detach();
}

Task<> QuizSession::followOtherDevices() {
    try {
        follow(co_await study_.getSettings());
    } catch (const std::exception &) {
        // asked again when the quiz is shown again
    }
}

/// Other kinds of cards come with the next card.
void QuizSession::follow(const QuizSettingsResponse &settings) {
    const bool isSame = state().follows(settings);
    change([&](auto &next) {
        next.settings = settings;
        // a new limit starts with the next card
        if (!settings.timeLimitSeconds) next.timeLimitSeconds = 0;
    });
    if (!isSame) scheduleRestart(QuizActivity::BetweenCards);
}

/// Takes over corrected words and their progress, and drops cards of words that were mastered,
/// deleted or withdrawn. Starts a new session if another device or window has rated one of the
/// remaining words or reset the progress, or if the cards are still those of an earlier day, but
/// not while the learner looks at a card that was just answered or rated.
Task<> QuizSession::compare(Run) {
    const int number = state().sessionNumber;
    comparedAt_ = clock();
    QuizDeckResponse now;
    try {
        now = co_await reviews_.compare();
    } catch (const std::exception &) {
        co_return;  // the next comparison will detect it
    }
    // if the server is on another study day, for example because that starts earlier, its ratings
    // say nothing about this deck
    const bool sameDay = localDateString(now.studyDate.date()) == state().day.studyDate;
    if (number != state().sessionNumber || isBeingReplaced()) co_return;
    if (!sameDay) co_return startNewDay();
    change([&](auto &next) {
        for (const DueCard &card : now.cards) updateCard(next, card);
    });
    const bool isReset = !now.initialized && now.cards.isEmpty();
    QSet<QString> stillAsked;
    for (const DueCard &card : now.cards) stillAsked += card.word.id;
    if (isReset || state().day.carriedOver || state().asksAny(now.completedWordIds))
        co_return scheduleRestart(QuizActivity::Reading);
    const int before = state().total();
    for (const QuizCard &card : QList(state().cards))
        if (const QString id = card.dueCard.word.id; !stillAsked.contains(id)) skipUnanswered(id);
    if (state().total() < before) scheduleRestart(QuizActivity::None);  // for others instead
}

/// Mastered words are no longer asked. Those that were rated already keep their card.
void QuizSession::update(const QString &id, const WordResponse &word) {
    change([&](auto &next) { updateWord(next, id, word); });
    skipIfMastered(word);
}

void QuizSession::skipIfMastered(const WordResponse &word) {
    if (word.mastered && !isBeingReplaced() && state().asksAny({word.id})) skip(word.id);
}

/// What is answered already can still be rated.
void QuizSession::skipUnanswered(const QString &wordId) {
    const bool isAnswered =
        state().hasUnratedAnswer() && state().current()->dueCard.word.id == wordId;
    if (!isBeingReplaced() && !isAnswered && state().asksAny({wordId})) skip(wordId);
}

/// Says why an answered card disappears.
void QuizSession::sayWithdrawn(const QuizCard &card) {
    const WordDetailTexts texts(session_.ui.texts);
    const bool owned = card.dueCard.word.userId == session_.userId;
    session_.ui.say(owned ? texts.wordGone() : texts.wordUnavailable());
}

void QuizSession::skipDeleted(const QString &wordId) {
    if (isBeingReplaced() || state().isComplete()) return;
    if (state().canCorrectWordRating() && state().current()->dueCard.word.id == wordId)
        sayWithdrawn(*state().current());
    reviews_.removeWord(wordId);
    skip(wordId);
}

void QuizSession::skip(const QString &wordId) {
    change([&](auto &next) { removeWord(next, wordId); });
    if (!state().total()) restart();
    else if (state().committing) settle().detach();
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
    if (!isOpen() || !asks(QuizCardKind::Example) || state().revealed) return;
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
    if (canContinue() && state().canGoForward()) change(stepForward);
}

/// Starts the rating of the current card. Compares with other devices after a pause, and always if
/// one of them may rate by the time limit.
QuizReviewPtr QuizSession::begin() {
    const bool isDue = shared_ || state().timeLimitSeconds || clock() - comparedAt_ > 1min;
    if (isToday() && isDue) compare(comparisons_.start()).detach();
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

/// Called when a card is completed. Finishes the session after the last one, and starts a new one
/// on a new day.
void QuizSession::afterCard() {
    if (state().committing) settle().detach();
    else if (!isToday()) startNewDay();
    else restartIfDue();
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

void QuizSession::leaveUnsavedWord() {
    change([&](auto &next) {
        next.reviewReloadRequired |= wordReview_->refused;
        leaveCard(next);
    });
    emit cardsReplaced();
    wordReview_.reset();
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
    if (ratedElsewhere) {
        shared_ = true;
        catchUp();
    }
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

/// Waits for all ratings after the last card, and retries failed ones once. Then looks for words
/// that were added meanwhile, or replace deleted ones.
Task<> QuizSession::settle() {
    const int number = state().sessionNumber;
    co_await reviews_.sent();
    reviews_.resend();
    co_await reviews_.sent();
    if (number != state().sessionNumber) co_return;
    dueCount_.refresh();
    change([&](auto &next) {
        next.committing = false;
        next.failedSaves = reviews_.failed();
    });
    if (state().failedSaves) co_return;
    if (state().shortOfDayTarget()) scheduleRestart(QuizActivity::None);
    else restartIfDue();
}

void QuizSession::retryFailedSaves() {
    if (!canContinue() || !state().failedSaves || state().committing) return;
    if (state().reviewReloadRequired) return restart();
    change([](auto &next) { next.committing = true; });
    reviews_.resend();
    settle().detach();
}
