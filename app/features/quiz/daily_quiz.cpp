#include "daily_quiz.h"
#include "config/preferences.h"
#include "core/waiting.h"
#include "data/local/persistent_queue.h"
#include "data/repositories/word_repository.h"
#include "domain/study/study_day.h"
#include "native/screen_reader.h"
#include "quiz_due_count.h"
#include "quiz_moves.h"
#include "quiz_source_observer.h"
#include "quiz_texts.h"
#include "session.h"
#include "ui.h"
#include "word_detail_texts.h"

using namespace std::chrono_literals;

DailyQuiz::DailyQuiz(Session &session)
    : session_(session),
      dueCount_(session.service<QuizDueCount>()),
      reviews_(session),
      study_(session.service<StudyRepository>()),
      deck_(session),
      streak_(session) {
    connect(&session.service<QuizSourceObserver>(), &QuizSourceObserver::changed, this,
        [this] { scheduleRestart(QuizActivity::None); });
    // meanings depend on the language
    connect(&session.ui.texts, &Texts::changed, this,
        [this] { scheduleRestart(QuizActivity::LookingBack); });
    const auto &words = session.service<WordRepository>();
    connect(&words, &WordRepository::removed, this, &DailyQuiz::skipDeleted);
    connect(&words, &WordRepository::changed, this,
        [this](const WordResponse &word) { update(word.id, word); });
    connect(&words, &WordRepository::copied, this, &DailyQuiz::update);
    connect(&study_, &StudyRepository::settingsChanged, this, &DailyQuiz::follow);
    connect(&session.service<ScreenReaderStatus>(), &ScreenReaderStatus::changed, this, [this] {
        if (state().settings.writingQuizRatio) scheduleRestart(QuizActivity::BetweenCards);
    });
    connect(&study_, &StudyRepository::forgotten, this, [this] {
        reviews_.reset();
        restart();
    });
    connect(this, &ViewModel::failed, this, [this] { interrupts_ = QuizActivity::None; });
    connect(&streak_, &QuizStreak::changed, this, &ViewModel::changed);
    connect(session.platform.preferences.get(), &Preferences::unwrittenChanged, this,
        &ViewModel::changed);
    // its card stays in the totals until the report
    connect(&reviews_, &QuizReviews::withdrawn, this, [this](const QuizReview &review) {
        if (!state().ratings.contains(review.card)) return;
        sayWithdrawn(state().cards[review.card]);
        scheduleRestart(QuizActivity::None);
    });
    session.runBeforeSignOut([this] {
        reviews_.release();
        return reviews_.sendPending();
    });
}

bool DailyQuiz::isUnwritten() const {
    return session_.platform.preferences->isUnwritten(pendingKeyPrefix);
}

/// Sends the ratings and marks of earlier sessions first, since they decide what is asked today. A
/// refresh keeps the card that the learner is looking at. Without a connection, the quiz continues
/// with the cards it has, after one that can only be reloaded.
Task<> DailyQuiz::load(Run) {
    if (!isBeingReplaced() && state().activity() > QuizActivity::LookingBack)
        co_return co_await translateCard();
    interrupts_.reset();
    const Moment now = clock();
    const auto sending = reviews_.sendPending();
    for (qsizetype before = -1; !sending.settled() && before != reviews_.unsent().size();) {
        before = reviews_.unsent().size();
        co_await waitWithTimeout(*this, 2s, sending);
    }
    co_await session_.service<WordRepository>().sendMarksFirst();
    auto deck = co_await nextDeck(now);
    if (deck && reviews_.release()) {  // an answer that was left counts before the next cards
        co_await waitWithTimeout(*this, 2s, reviews_.sendPending());
        if (const auto next = co_await nextDeck(now)) deck = next;
    }
    if (!deck && isToday()) {
        if (state().mustReload()) leaveUnsavedWord();
        finishLoading();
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
Task<std::optional<QuizSessionState>> DailyQuiz::nextDeck(Moment now) {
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

void DailyQuiz::leaveUnsavedWord() {
    change([&](auto &next) {
        next.reviewReloadRequired |= wordReview_->refused;
        leaveCard(next);
    });
    emit cardsReplaced();
    wordReview_.reset();
    afterCard();
}

Task<> DailyQuiz::translateCard() {
    if (!state().current()) co_return;
    const QString question = state().question();
    const QuizCard card = co_await deck_.translated(*state().current());
    if (question == state().question()) change([&](auto &next) { next.cards[next.index] = card; });
}

/// Called when a card is completed. Finishes the session after the last one, and starts a new one
/// on a new day.
void DailyQuiz::afterCard() {
    if (state().committing) settle().detach();
    else if (!isToday()) startNewDay();
    else restartIfDue();
}

/// Waits for all ratings after the last card, and retries failed ones once. Then looks for words
/// that were added meanwhile, or replace deleted ones, and for what other devices have changed.
Task<> DailyQuiz::settle() {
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
    if (!isBeingReplaced()) updateReport(comparisons_.start()).detach();
}

/// Starts a new session as soon as that interrupts nothing beyond `most`.
void DailyQuiz::scheduleRestart(QuizActivity most) {
    interrupts_ = std::max(interrupts_, std::optional(most));
    restartIfDue();
}

/// Keeps the report visible, but ends the rating of cards.
void DailyQuiz::restartIfDue() {
    const bool isDue = interrupts_ && state().activity() <= *interrupts_;
    if (!isDue || !state().sessionNumber || isBeingReplaced()) return;
    if (state().isComplete() && isToday()) refresh();
    else restart();
}

/// The study day by the device's clock.
QString DailyQuiz::today() const { return studyDayOf(clock(), dayStartOf(state().settings)); }

/// An answered card is rated first, which counts for its original day.
void DailyQuiz::startNewDay() { scheduleRestart(QuizActivity::Correcting); }

/// Whether the current session may continue. Starts a new one on a new day.
bool DailyQuiz::canContinue() {
    if (!isOpen()) return false;
    if (!isToday()) startNewDay();
    return !isBeingReplaced();
}

/// The server decides whether the day has begun, since the device's clock may be minutes ahead.
void DailyQuiz::timePassed() {
    const Moment before = std::exchange(passedAt_, clock());
    if (passedAt_ - before > 1min) return catchUp();
    const bool canRestart = state().sessionNumber && !isBeingReplaced() &&
        state().activity() <= QuizActivity::BetweenCards;
    if (canRestart && today() != state().day.studyDate && clock() - comparedAt_ > 1min)
        compare(comparisons_.start()).detach();
}

/// Starts a new session on a new day or after relevant changes, and skips cards that were answered
/// on another device.
void DailyQuiz::catchUp() {
    passedAt_ = clock();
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

/// Another device may have sent ratings of today since, or deleted a word that was rated, which
/// makes room for another one. The page stays as it is otherwise.
Task<> DailyQuiz::updateReport(Run) {
    const int number = state().sessionNumber;
    try {
        const auto stats = statsOf(state().day.studyDate, co_await study_.recentDailyStats(1));
        if (!stats || number != state().sessionNumber) co_return;
        if (stats->newCount + stats->reviewCount < state().dayTotal()) co_return refresh();
        change([&](auto &next) { next.day.finalStats = stats; });
    } catch (const std::exception &) {
        // asked again when the report is shown again
    }
}

/// Takes over corrected words and their progress, and drops cards of words that were mastered,
/// deleted or withdrawn. Starts a new session if another device or window has rated one of the
/// remaining words or reset the progress, or if the cards are still those of an earlier day, but
/// not while the learner looks at a card that was just answered or rated.
Task<> DailyQuiz::compare(Run) {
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
    const QString question = state().question();
    QString gone;
    for (const QuizCard &card : QList(state().cards)) {
        const QString id = card.dueCard.word.id;
        if (stillAsked.contains(id) || !state().asksAny({id})) continue;
        skipUnanswered(id);
        gone = id;
    }
    if (state().total() == before) co_return;
    if (state().question() != question) emit cardsReplaced();
    scheduleRestart(QuizActivity::None);  // for others instead
    if (co_await reviews_.isDeleted(gone))
        session_.ui.say(QuizTexts(session_.ui.texts).wordsWithdrawn());
}

/// Compares with other devices, also without a pause if one of them may rate by the time limit.
void DailyQuiz::compareAfterPause() {
    const bool isDue = shared_ || state().timeLimitSeconds || clock() - comparedAt_ > 1min;
    if (isToday() && isDue) compare(comparisons_.start()).detach();
}

/// Another device uses the same deck at the same time.
void DailyQuiz::shareDeck() {
    shared_ = true;
    catchUp();
}

Task<> DailyQuiz::followOtherDevices() {
    try {
        follow(co_await study_.syncSettings());
    } catch (const std::exception &) {
        // asked again when the quiz is shown again
    }
}

/// Other kinds of cards come with the next card.
void DailyQuiz::follow(const QuizSettingsResponse &settings) {
    const bool isSame = state().follows(settings);
    change([&](auto &next) {
        next.settings = settings;
        // a new limit starts with the next card
        if (!settings.timeLimitSeconds) next.timeLimitSeconds = 0;
    });
    if (!isSame) scheduleRestart(QuizActivity::BetweenCards);
}

/// Mastered words are no longer asked. Those that were rated already keep their card.
void DailyQuiz::update(const QString &id, const WordResponse &word) {
    change([&](auto &next) { updateWord(next, id, word); });
    skipIfMastered(word);
}

void DailyQuiz::skipIfMastered(const WordResponse &word) {
    if (word.mastered && !isBeingReplaced() && state().asksAny({word.id})) skip(word.id);
}

/// What is answered already can still be rated.
void DailyQuiz::skipUnanswered(const QString &wordId) {
    const bool isAnswered =
        state().hasUnratedAnswer() && state().current()->dueCard.word.id == wordId;
    if (!isBeingReplaced() && !isAnswered && state().asksAny({wordId})) skip(wordId);
}

void DailyQuiz::skipDeleted(const QString &wordId) {
    if (isBeingReplaced() || state().isComplete()) return;
    if (state().canCorrectWordRating() && state().current()->dueCard.word.id == wordId)
        sayWithdrawn(*state().current());
    reviews_.removeWord(wordId);
    skip(wordId);
}

/// Says why an answered card disappears.
void DailyQuiz::sayWithdrawn(const QuizCard &card) {
    const WordDetailTexts texts(session_.ui.texts);
    const bool owned = card.dueCard.word.userId == session_.userId;
    session_.ui.say(owned ? texts.wordGone() : texts.wordUnavailable());
}

void DailyQuiz::skip(const QString &wordId) {
    change([&](auto &next) { removeWord(next, wordId); });
    if (!state().total()) restart();
    else if (state().committing) settle().detach();
}
