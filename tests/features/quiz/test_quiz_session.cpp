#include "assistive_technology.h"
#include "data/api/words_api.h"
#include "data/repositories/word_repository.h"
#include "domain/quiz/build_review.h"
#include "features/quiz/quiz_session.h"
#include "learner.h"
#include "quiz_due_count.h"
#include "quiz_texts.h"
#include "result_of.h"
#include "session.h"
#include "studied_words.h"
#include "word_detail_texts.h"
#include <QTimeZone>

using namespace std::chrono_literals;

/// The daily quiz with failures of server and network. The account has 6 word cards per day unless
/// a test changes that.
class TestQuizSession : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void asksEachWordOnce();
    void asksForgottenWordsFirst();
    void changesSavedRating();
    void rejectedChangeRestoresRating();
    void changeWithLostResponsePersists();
    void goesOnOffline();
    void offlineRatingArrivesOnce_data();
    void offlineRatingArrivesOnce();
    void sendsFailedRatingsWithNextOne();
    void skipsWordsWithUnsentRatings();
    void unresponsiveServerDoesNotBlock();
    void skipsCardsOfAnotherDevice();
    void reportFollowsAnotherDevice();
    void replacesRatedWordDeletedOnAnotherDevice();
    void skipsWordMasteredOnAnotherDevice();
    void skipsWordMasteredDuringSleep();
    void timeOutKeepsRatingOfAnotherDevice();
    void ratingReplacesTimeOutOfAnotherDevice();
    void offlineRatingYieldsToAnotherDevice_data();
    void offlineRatingYieldsToAnotherDevice();
    void leavesUnsavedCardOffline_data();
    void leavesUnsavedCardOffline();
    void skipsWordMasteredOffline();
    void replacesLastCardWhileLookingBack();
    void skipsWordMasteredDuringReload();
    void comparesStoredRatingsAtStart_data();
    void comparesStoredRatingsAtStart();
    void startsAgainAfterResetElsewhere();
    void noticesResetElsewhere();
    void waitsForComparisonBeforeSending();
    void hiddenQuizSendsNoRequests();
    void skipsDeletedWord_data();
    void skipsDeletedWord();
    void ratingsCountWhileWordDisappears();
    void replacesCardOfWithdrawnWord();
    void skipsMasteredWords();
    void savesRatingOfRemovedCard();
    void doesNotCountWithdrawnWords_data();
    void doesNotCountWithdrawnWords();
    void sendsPendingRatingsAtStart();
    void asksAgainWhatFailedYesterday();
    void asksNothingThatWasKnownLastNight_data();
    void asksNothingThatWasKnownLastNight();
    void followsLateRatingsOfAnotherDevice();
    void asksNewWordsAlsoWithMoreCards();
    void countsAnswersOfLeftCards();
    void answerCanBeChangedAfterOfflineReload();
    void answerCountsBeforeNextCards();
    void ratesLastCardOffline_data();
    void ratesLastCardOffline();
    void rejectedRatingNeedsNewSession();
    void toleratesClockAheadByADay();
    void startsNewQuizOnNewDay();
    void firstChoiceStartsNewDay();
    void daysBeginAtSameHourAfterClockChange();
    void goesOnOfflineOnNewDay();
    void keepsOfflineRatingOfEarlierDay();
    void countsOfflineDayForStreak();
    void findsRestOfDayAfterOfflineNight();
    void reportsUnsentRatingsAfterRestart();
    void lateResponseChoosesNoWords();
    void goesOnOfflineAfterChange();
    void newDayEndsReport();
    void countsRatingsAfterMidnight_data();
    void countsRatingsAfterMidnight();
    void survivesExpiredSession();
    void asksNewWordsWhenAllAreDone();
    void asksWordsThatComeMeanwhile();
    void appliesTimeLimitFromNextCard();
    void appliesKindsOfCardsFromNextCard();
    void appliesSettingsOfAnotherDevice();
    void showsEditedMeaning();
    void asksCorrectedWord_data();
    void asksCorrectedWord();
    void signOutWaitsForLastRating();
    void showsEarlierCardsOfDay();

private:
    QuizSession &quiz() const { return learner_->app->session->service<QuizSession>(); }
    const QuizSessionState &state() const { return quiz().state(); }
    bool begins() {
        const int before = state().sessionNumber;
        return waitUntil([&] {
            quiz().loadIfStale();
            return quiz().status() == ViewModel::Ready && !quiz().isBeingReplaced() &&
                state().sessionNumber > before;
        });
    }
    bool reaches(WordReviewSaveState::Value save) {
        return waitUntil([&] { return state().wordReviewSaveState == save; });
    }
    void answer(QuizRating::Value rating);
    void answerAll() {
        while (!state().isComplete()) answer(QuizRating::Good);
    }
    void restartProgram();
    void comeToTomorrow();
    /// Opens the quiz on another device as well.
    void openQuizElsewhere();
    /// The same, then answers its first card here.
    void rateCardOfAnotherDevice();
    bool isSupersededThere();
    QuizSession &quizElsewhere() const { return other_->app->session->service<QuizSession>(); }

    int count(const std::string &sql) {
        return server_.rows("select count(*) as n from " + sql)[0]["n"];
    }
    dev::Json reviews() {
        return server_.rows(
            "select r.*, wordId from history r left join seen s on s.learnerId = r.userId and "
            "s.termId = r.termId where studyDate = :day order by number",
            {{"day", state().day.studyDate.toStdString()}});
    }
    QString wordId() const { return state().current()->dueCard.word.id; }

    DevServer server_;
    std::unique_ptr<Learner> learner_, other_;
};

/// Every word supports all types of cards.
void TestQuizSession::initTestCase() {
    server_.rows("delete from words where term not glob '*[一-龥]*'");
    server_.rows(
        "insert into examples select 'of ' || id, dictionaryEntryId, term || '。', null, "
        "null, null, createdAt from words");
}

void TestQuizSession::init() {
    other_.reset();
    learner_.reset();
    server_.clearFaults();
    server_.rows("delete from accounts where email = 'a@b.c'");
    server_.addAccount("a@b.c", "kotoba42");
    server_.rows("update settings set sessionSize = 6, exampleQuizRatio = 0");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    QVERIFY(begins());
    QCOMPARE(state().total(), 6);
}

/// Answers the current card of any type.
void TestQuizSession::answer(QuizRating::Value rating) {
    const QuizCard &card = *state().current();
    if (card.quiz) quiz().choose(card.quiz->answer.term);
    if (card.cardType == QuizCardKind::Writing) quiz().submitWriting(card.dueCard.word.term, true);
    if (card.cardType != QuizCardKind::Word) return quiz().rate(rating);
    quiz().selectWordRating(rating);
    quiz().confirmWordRating();
}

void TestQuizSession::restartProgram() {
    learner_->start();
    QVERIFY(learner_->comesTo("/words"));
    QVERIFY(begins());
}

void TestQuizSession::asksEachWordOnce() {
    server_.rows("update settings set exampleQuizRatio = 40, writingQuizRatio = 30");
    quiz().restart();
    QVERIFY(begins());
    const QuizDueCount &due = learner_->app->session->service<QuizDueCount>();
    std::map<std::string, std::string> asked;
    for (const QuizCard &card : state().cards)
        asked[card.dueCard.word.id.toStdString()] = wireName(card.cardType).toStdString();
    answerAll();
    QVERIFY(state().committing);
    QCOMPARE(due.state().count, 0);
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().failedSaves, 0);
    QCOMPARE(reviews().size(), size_t(6));
    for (const auto &review : reviews())
        QCOMPARE(review["cardType"].get<std::string>(), asked[review["wordId"]]);
    const auto report = state().report();
    QCOMPARE(report.goodCount, 6);
    QCOMPARE(report.newCount + report.reviewCount, 6);
    QVERIFY(quiz().streak() > 0);

    restartProgram();
    QVERIFY(state().isComplete() && state().day.dailyGoalReached);
    QCOMPARE(state().day.priorCards.size(), 6);
    QCOMPARE(state().report(), report);
}

/// Half of the day are new words, so not all that are due fit in.
void TestQuizSession::asksForgottenWordsFirst() {
    server_.rows("delete from reviews");
    server_.rows("delete from decks");
    server_.rows("update settings set sessionSize = 20, newMixMode = 'manual', newCardRatio = 50");
    server_.rows("delete from progress");
    studyAllWords(server_);
    server_.rows(R"(
        insert into progress
        select newId(), userId, termId, iif(row_number() over () <= 10, 3, 2), 0, 5, 2.5, 1, 1, 1, null, 0,
               '2026-01-01T00:00:00.000Z', 1, 1, 1
        from words where userId = (select id from accounts where email = 'a@b.c') limit 30)");
    quiz().restart();
    QVERIFY(begins());
    QCOMPARE(state().total(), 20);
    QCOMPARE(std::ranges::count(state().cards, 3,
                 [](const QuizCard &card) { return card.dueCard.progress.cardState; }),
        10);
}

void TestQuizSession::changesSavedRating() {
    quiz().selectWordRating(QuizRating::Again);
    quiz().chooseWordRatingAgain();
    QVERIFY(!state().wordRatingEditing);  // not before it is saved
    QVERIFY(reaches(WordReviewSaveState::Saved));
    const auto first = reviews()[0];
    quiz().chooseWordRatingAgain();
    quiz().selectWordRating(QuizRating::Again);
    // unchanged, so nothing is sent
    QCOMPARE(state().wordReviewSaveState, WordReviewSaveState::Saved);
    quiz().chooseWordRatingAgain();
    quiz().selectWordRating(QuizRating::Easy);
    QVERIFY(reaches(WordReviewSaveState::Saved));
    QCOMPARE(state().index, 0);
    QCOMPARE(reviews().size(), size_t(1));
    QCOMPARE(reviews()[0]["quality"], 4);
    QCOMPARE(reviews()[0]["revision"], 2);
    QCOMPARE(reviews()[0]["reviewId"], first["reviewId"]);
    // as if it had been rated Easy at first
    QCOMPARE(count("progress p join reviews r using (userId, studyId) where r.revision = 2 and "
                   "p.cardState = 2"),
        1);
    quiz().confirmWordRating();
    QCOMPARE(state().index, 1);
}

void TestQuizSession::rejectedChangeRestoresRating() {
    quiz().selectWordRating(QuizRating::Good);
    QVERIFY(reaches(WordReviewSaveState::Saved));
    const auto changes = server_.requests("PATCH").size();
    server_.rows("update reviews set revision = 7");  // changed by another device
    quiz().chooseWordRatingAgain();
    quiz().selectWordRating(QuizRating::Easy);
    QCOMPARE(state().currentRating(), QuizRating::Easy);
    QVERIFY(reaches(WordReviewSaveState::Conflict));
    QCOMPARE(state().currentRating(), QuizRating::Good);
    quiz().confirmWordRating();
    quiz().goForward();
    QCOMPARE(state().index, 0);
    quiz().restart();
    QVERIFY(begins());
    QCOMPARE(state().total(), 5);
    QCOMPARE(server_.requests("PATCH").size(), changes + 1);  // without a retry
}

void TestQuizSession::changeWithLostResponsePersists() {
    quiz().selectWordRating(QuizRating::Good);
    QVERIFY(reaches(WordReviewSaveState::Saved));
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork, .times = 1});
    quiz().chooseWordRatingAgain();
    quiz().selectWordRating(QuizRating::Easy);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    quiz().retryWordRating();
    QVERIFY(reaches(WordReviewSaveState::Saved));
    quiz().chooseWordRatingAgain();
    quiz().selectWordRating(QuizRating::Hard);
    QVERIFY(reaches(WordReviewSaveState::Saved));
    QCOMPARE(reviews().size(), size_t(1));
    QCOMPARE(reviews()[0]["quality"], 2);
    QCOMPARE(reviews()[0]["revision"], 3);
}

void TestQuizSession::goesOnOffline() {
    server_.injectFault({.method = "POST", .drop = dev::Fault::BeforeWork});
    for (int card = 0; card < 2; ++card) {
        quiz().selectWordRating(QuizRating::Hard);
        QVERIFY(reaches(WordReviewSaveState::Failed));
        quiz().confirmWordRating();
        QCOMPARE(state().index, card + 1);
    }
    server_.clearFaults();
    quiz().selectWordRating(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(3));
}

void TestQuizSession::offlineRatingArrivesOnce_data() {
    QTest::addColumn<int>("drop");
    QTest::newRow("it never left") << int(dev::Fault::BeforeWork);
    QTest::newRow("the answer was lost") << int(dev::Fault::AfterWork);
}

void TestQuizSession::offlineRatingArrivesOnce() {
    QFETCH(int, drop);
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::Drop(drop)});
    const QString word = wordId();
    quiz().selectWordRating(QuizRating::Hard);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    quiz().retryWordRating();
    QCOMPARE(state().wordReviewSaveState, WordReviewSaveState::Saving);
    const bool arrived = drop == dev::Fault::AfterWork;
    QVERIFY(reaches(arrived ? WordReviewSaveState::Saved : WordReviewSaveState::Failed));
    server_.clearFaults();
    restartProgram();
    QCOMPARE(reviews().size(), size_t(1));
    QCOMPARE(reviews()[0]["wordId"], word.toStdString());
    QCOMPARE(reviews()[0]["quality"], 2);
    QCOMPARE(state().total(), 5);
    QCOMPARE(state().day.priorCards.size(), 1);
}

/// Also one from before the restart. Only the end of the quiz would wait for them.
void TestQuizSession::sendsFailedRatingsWithNextOne() {
    server_.rows("update settings set writingQuizRatio = 100");
    quiz().restart();
    QVERIFY(begins());
    const auto answerOffline = [this] {
        const size_t before = server_.requests("POST", "/v1/study/review").size();
        server_.injectFault(
            {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
        answer(QuizRating::Good);
        QTRY_VERIFY(server_.requests("POST", "/v1/study/review").size() > before);
    };
    answerOffline();
    server_.clearFaults();
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(2));

    answerOffline();
    restartProgram();
    server_.clearFaults();
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(4));
    QVERIFY(!state().isComplete());
}

void TestQuizSession::skipsWordsWithUnsentRatings() {
    server_.injectFault({.path = "/v1/study/review", .status = 500});
    const QString word = wordId();
    quiz().selectWordRating(QuizRating::Again);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    for (const auto &again : {std::function([this] {
                                  quiz().restart();
                                  QVERIFY(begins());
                              }),
             std::function([this] { restartProgram(); })}) {
        again();
        QVERIFY(!state().asksAny({word}));
        QCOMPARE(state().total(), 5);
        QCOMPARE(state().dayTotal(), 6);
    }
    server_.clearFaults();
    quiz().restart();
    QVERIFY(begins());
    QCOMPARE(state().total(), 5);
    QCOMPARE(reviews().size(), size_t(1));
    QCOMPARE(reviews()[0]["quality"], 1);
}

void TestQuizSession::unresponsiveServerDoesNotBlock() {
    server_.injectFault({.path = "/v1/study/review", .status = 500});
    for (int i = 0; i < 3; ++i) answer(QuizRating::Good);
    QTRY_COMPARE(learner_->app->session->service<PendingReviewStore>().load().size(), 3);
    server_.clearFaults();
    server_.injectFault({.path = "/v1/study/review", .delay = 100s});
    QElapsedTimer time;
    time.start();
    restartProgram();
    QVERIFY(time.elapsed() < 90'000);
    QCOMPARE(state().total(), 3);
}

void TestQuizSession::openQuizElsewhere() {
    other_ = std::make_unique<Learner>(server_);
    QVERIFY(other_->comeIn("a@b.c", "kotoba42"));
    QuizSession &there = quizElsewhere();
    QTRY_VERIFY((there.loadIfStale(), there.state().total() == 6));
}

void TestQuizSession::rateCardOfAnotherDevice() {
    openQuizElsewhere();
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(1));
}

/// Rates a card on the other device that was rated here. It stays until the learner reloads the
/// quiz.
bool TestQuizSession::isSupersededThere() {
    QuizSession &there = quizElsewhere();
    const QString word = there.state().current()->dueCard.word.id;
    there.selectWordRating(QuizRating::Good);
    const bool shown = waitUntil([&] {
        return there.state().wordReviewSaveState == WordReviewSaveState::RatedElsewhere;
    }) &&
        there.state().current()->dueCard.word.id == word;
    const int number = there.state().sessionNumber;
    there.restart();
    return shown &&
        waitUntil([&] { return (there.loadIfStale(), there.state().sessionNumber > number); });
}

void TestQuizSession::skipsCardsOfAnotherDevice() {
    rateCardOfAnotherDevice();
    QuizSession &there = quizElsewhere();
    there.pageShown();
    QTRY_VERIFY((there.loadIfStale(), there.state().total() == 5));
    QCOMPARE(there.state().day.priorCards.size(), 1);
    const int number = there.state().sessionNumber;
    there.pageShown();  // no changes since
    QTest::qWait(200);
    QVERIFY(!there.isBeingReplaced());
    QCOMPARE(there.state().sessionNumber, number);

    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(2));
    there.clock = [] { return momentNow() + 2min; };
    // back from another device, where this word was rated
    QVERIFY(isSupersededThere());
    QCOMPARE(there.state().total(), 4);
    QCOMPARE(reviews().size(), size_t(2));

    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(3));
    QVERIFY(isSupersededThere());  // at the same moment, without a comparison
    QCOMPARE(there.state().total(), 3);
    QCOMPARE(reviews().size(), size_t(3));
}

/// The page stays as it is, so that nobody loses the place in it.
void TestQuizSession::reportFollowsAnotherDevice() {
    answerAll();
    QTRY_VERIFY(!state().committing);
    const int session = state().sessionNumber;
    server_.rows(R"(
        insert into reviews select userId, 'late', 1, 'another term', studyDate, at, cardType, 1, null, 0, 0, 0, null, null
        from reviews where userId = (select id from accounts where email = 'a@b.c') and studyDate = :day limit 1)",
        {{"day", state().day.studyDate.toStdString()}});
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    quiz().pageShown();
    QTest::qWait(300);
    QCOMPARE(state().report().againCount, 0);
    server_.clearFaults();
    quiz().pageShown();
    QTRY_COMPARE(state().report().againCount, 1);
    QCOMPARE(state().report().goodCount, 6);
    QCOMPARE(state().sessionNumber, session);
}

void TestQuizSession::replacesRatedWordDeletedOnAnotherDevice() {
    server_.rows("delete from subscriptions");  // their words would stay in the history
    quiz().restart();
    QVERIFY(begins());
    const QString word = wordId();
    answerAll();
    QTRY_VERIFY(!state().committing);
    server_.rows("delete from words where id = :id", {{"id", word.toStdString()}});
    quiz().pageShown();
    QTRY_VERIFY((quiz().loadIfStale(), state().remainingCards() == 1));
    QCOMPARE(state().dayTotal(), 6);
}

void TestQuizSession::skipsWordMasteredOnAnotherDevice() {
    openQuizElsewhere();
    QuizSession &there = quizElsewhere();
    const QString word = there.state().current()->dueCard.word.id;
    resultOf(learner_->app->session->service<WordRepository>().setMastered({.id = word}, true));
    QVERIFY(there.state().asksAny({word}));
    there.pageShown();
    QTRY_VERIFY((there.loadIfStale(), !there.state().asksAny({word})));
}

/// The quiz is still in front when the computer wakes up.
void TestQuizSession::skipsWordMasteredDuringSleep() {
    openQuizElsewhere();
    QuizSession &there = quizElsewhere();
    there.pageShown();
    const QString word = there.state().current()->dueCard.word.id;
    resultOf(learner_->app->session->service<WordRepository>().setMastered({.id = word}, true));
    there.clock = [] { return momentNow() + 10min; };
    there.timePassed();
    QTRY_VERIFY((there.loadIfStale(), !there.state().asksAny({word})));
}

void TestQuizSession::timeOutKeepsRatingOfAnotherDevice() {
    server_.rows("update settings set timeLimitSeconds = 60");
    rateCardOfAnotherDevice();
    QuizSession &there = quizElsewhere();
    there.timeOut(there.state().question());
    QTRY_VERIFY((there.loadIfStale(), there.state().total() == 5));
    QCOMPARE(reviews().size(), size_t(1));
}

void TestQuizSession::ratingReplacesTimeOutOfAnotherDevice() {
    server_.rows("update settings set timeLimitSeconds = 60");
    quiz().restart();
    QVERIFY(begins());
    openQuizElsewhere();
    QuizSession &there = quizElsewhere();
    for (size_t expired = 1; expired <= 2; ++expired) {
        there.timeOut(there.state().question());
        QTRY_COMPARE(reviews().size(), expired);
    }

    const QString word = wordId();
    const qint64 before = state().current()->dueCard.progress.reviewCount;
    quiz().selectWordRating(QuizRating::Good);
    QVERIFY(reaches(WordReviewSaveState::Saved));
    QCOMPARE(wordId(), word);  // stays visible, although the next card was rated there
    quiz().chooseWordRatingAgain();
    quiz().selectWordRating(QuizRating::Easy);
    QVERIFY(reaches(WordReviewSaveState::Saved));
    quiz().confirmWordRating();
    QVERIFY(begins());
    QCOMPARE(state().total(), 4);
    QCOMPARE(reviews().size(), size_t(2));
    QCOMPARE(reviews()[0]["quality"], 4);
    const auto progress =
        resultOf(learner_->app->session->service<StudyRepository>().progress(word));
    QCOMPARE(progress->reviewCount, before + 1);
}

void TestQuizSession::offlineRatingYieldsToAnotherDevice_data() {
    QTest::addColumn<bool>("drained");
    QTest::newRow("retried by the learner") << false;
    QTest::newRow("after the stored ratings were sent") << true;
}

void TestQuizSession::offlineRatingYieldsToAnotherDevice() {
    QFETCH(bool, drained);
    openQuizElsewhere();
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork, .times = 1});
    const QString word = wordId();
    quiz().selectWordRating(QuizRating::Again);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    QCOMPARE(quizElsewhere().state().current()->dueCard.word.id, word);
    quizElsewhere().selectWordRating(QuizRating::Easy);
    QTRY_COMPARE(reviews().size(), size_t(1));
    if (drained) {
        learner_->app->session->service<QuizDueCount>().refresh();
        QTRY_VERIFY(learner_->app->session->service<PendingReviewStore>().isEmpty());
        QCOMPARE(reviews().size(), size_t(1));
    }
    quiz().retryWordRating();
    QVERIFY(reaches(WordReviewSaveState::RatedElsewhere));
    quiz().restart();
    QTRY_VERIFY((quiz().loadIfStale(), state().total() == 5));
    QCOMPARE(reviews().size(), size_t(1));
    QCOMPARE(reviews()[0]["quality"], 4);
}

void TestQuizSession::leavesUnsavedCardOffline_data() {
    QTest::addColumn<bool>("refused");
    QTest::newRow("rated elsewhere") << false;
    QTest::newRow("refused by the server") << true;
}

/// Its rating asks for a reload, which needs the server.
void TestQuizSession::leavesUnsavedCardOffline() {
    QFETCH(bool, refused);
    openQuizElsewhere();
    if (refused) {
        server_.injectFault({.method = "POST",
            .path = "/v1/study/review",
            .status = 400,
            .body = R"({"code":"INVALID_INPUT"})",
            .times = 1});
    } else {
        quizElsewhere().selectWordRating(QuizRating::Easy);
        QTRY_COMPARE(reviews().size(), size_t(1));
    }
    quiz().selectWordRating(QuizRating::Good);
    QVERIFY(reaches(refused ? WordReviewSaveState::Conflict : WordReviewSaveState::RatedElsewhere));
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    quiz().restart();
    quiz().loadIfStale();
    QTRY_VERIFY(!quiz().isBeingReplaced());
    QCOMPARE(state().index, 1);
    answerAll();
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().failedSaves, refused ? 6 : 5);
    QCOMPARE(state().reviewReloadRequired, refused);
}

void TestQuizSession::skipsWordMasteredOffline() {
    const WordResponse word = state().current()->dueCard.word;
    server_.rows("delete from decks");
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::BeforeWork});
    resultOf(learner_->app->session->service<WordRepository>().setMastered(word, true));
    server_.clearFaults();
    quiz().restart();
    QVERIFY(begins());
    for (const QuizCard &card : state().cards) QVERIFY(card.dueCard.word.id != word.id);
}

void TestQuizSession::replacesLastCardWhileLookingBack() {
    while (state().remainingCards() > 1) answer(QuizRating::Good);
    const WordResponse last = state().current()->dueCard.word;
    quiz().goBack();
    resultOf(learner_->app->session->service<WordRepository>().setMastered(last, true));
    QCOMPARE(state().total(), 5);
    quiz().goForward();
    QVERIFY(begins());
    QCOMPARE(state().total(), 1);
    QCOMPARE(state().dayTotal(), 6);
}

void TestQuizSession::skipsWordMasteredDuringReload() {
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    quiz().restart();
    quiz().loadIfStale();
    QVERIFY(quiz().isBeingReplaced());
    const int total = state().total();
    auto &words = learner_->app->session->service<WordRepository>();
    resultOf(words.setMastered(state().cards[2].dueCard.word, true));
    QTRY_VERIFY(!quiz().isBeingReplaced());
    QCOMPARE(state().total(), total - 1);
}

void TestQuizSession::comparesStoredRatingsAtStart_data() {
    QTest::addColumn<bool>("timedOut");
    QTest::addColumn<std::chrono::hours>("later");
    QTest::addColumn<int>("quality");
    QTest::newRow("rated elsewhere") << false << 0h << 4;
    QTest::newRow("rated elsewhere, on the day before") << false << 24h << 4;
    QTest::newRow("only timed out elsewhere") << true << 0h << 1;
}

void TestQuizSession::comparesStoredRatingsAtStart() {
    QFETCH(bool, timedOut);
    QFETCH(std::chrono::hours, later);
    server_.rows("update settings set timeLimitSeconds = 60");
    openQuizElsewhere();
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork, .times = 1});
    quiz().selectWordRating(QuizRating::Again);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    QuizSession &there = quizElsewhere();
    if (timedOut) there.timeOut(there.state().question());
    else there.selectWordRating(QuizRating::Easy);
    QTRY_COMPARE(reviews().size(), size_t(1));

    const std::string day = state().day.studyDate.toStdString();
    server_.forward(later);
    restartProgram();
    const auto rated =
        server_.rows("select quality from reviews where studyDate = :day", {{"day", day}});
    QCOMPARE(rated.size(), size_t(1));
    QTEST(int(rated[0]["quality"]), "quality");
    QVERIFY(learner_->app->session->service<PendingReviewStore>().isEmpty());
    const QString notice = QuizTexts(learner_->app->texts).otherRatingsCount();
    QCOMPARE(learner_->app->kit.notices.text() == notice, !timedOut);
}

void TestQuizSession::startsAgainAfterResetElsewhere() {
    openQuizElsewhere();
    Session &there = *other_->app->session;
    resultOf(there.service<StudyRepository>().reset(there.service<PendingReviewStore>()));
    while (!state().current()->dueCard.progress.reviewCount) answer(QuizRating::Good);
    const int rated = state().index + 1;
    const WordResponse word = state().current()->dueCard.word;
    quiz().selectWordRating(QuizRating::Good);
    QVERIFY(reaches(WordReviewSaveState::Saved));
    QCOMPARE(wordId(), word.id);
    const auto progress =
        resultOf(learner_->app->session->service<StudyRepository>().progress(word.id));
    const auto first = buildReview(newCard(word), "word", momentNow(), Rating::Good);
    QCOMPARE(progress->scheduledDays, first.scheduledDays);
    QCOMPARE(progress->reviewCount, 1);
    quiz().confirmWordRating();
    QVERIFY(begins());
    QCOMPARE(state().day.doneToday, rated);
    QCOMPARE(reviews().size(), size_t(rated));
}

void TestQuizSession::noticesResetElsewhere() {
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(1));
    server_.rows("delete from reviews");
    server_.rows("delete from decks");
    quiz().pageShown();
    QVERIFY(begins());
    QCOMPARE(state().total(), 6);
}

void TestQuizSession::waitsForComparisonBeforeSending() {
    rateCardOfAnotherDevice();
    QuizSession &there = quizElsewhere();
    server_.injectFault(
        {.method = "GET", .path = "/v1/study/quiz-deck", .delay = 1500ms, .times = 1});
    there.pageShown();
    // updating the number of due cards sends stored ratings
    other_->app->session->service<QuizDueCount>().refresh();
    QVERIFY(isSupersededThere());
    QCOMPARE(there.state().total(), 5);
    QCOMPARE(reviews().size(), size_t(1));
}

void TestQuizSession::hiddenQuizSendsNoRequests() {
    const auto asked = [&] { return server_.requests("GET", "/v1/study/quiz-deck").size(); };
    const auto before = asked();
    emit learner_->app->session->service<WordRepository>().removed(wordId());
    emit learner_->app->session->service<WordRepository>().added({});
    QTest::qWait(300);
    QCOMPARE(asked(), before);
    QVERIFY(begins());
}

void TestQuizSession::skipsDeletedWord_data() {
    QTest::addColumn<int>("rated");
    QTest::addColumn<bool>("here");
    QTest::newRow("elsewhere, while it is on screen") << 1 << false;
    QTest::newRow("elsewhere, as the last of the day") << 5 << false;
    QTest::newRow("here, while it is on screen") << 1 << true;
}

void TestQuizSession::skipsDeletedWord() {
    QFETCH(int, rated);
    QFETCH(bool, here);
    server_.rows("delete from subscriptions");  // words of others can be rated nevertheless
    quiz().restart();
    QVERIFY(begins());
    for (int i = 0; i < rated; ++i) answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(rated));
    const QString word = wordId();
    auto &words = learner_->app->session->service<WordRepository>();
    if (here) {
        words.remove(word).detach();
    } else {
        server_.rows("delete from words where id = :id", {{"id", word.toStdString()}});
        quiz().selectWordRating(QuizRating::Good);
    }
    QTRY_COMPARE(state().total(), 5);
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().index, rated);
    QVERIFY(!state().currentRating());
    QCOMPARE(state().wordReviewSaveState, WordReviewSaveState::Idle);
    answerAll();
    // another word replaces it
    QTRY_VERIFY((quiz().loadIfStale(), state().total() == 1));
    answerAll();
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().failedSaves, 0);
    QCOMPARE(state().report().goodCount, 6);
    QCOMPARE(count("history where studyDate = '" + state().day.studyDate.toStdString() + "'"), 6);
}

/// A teacher withdraws it, for example. Nobody has to wait for other cards then.
void TestQuizSession::ratingsCountWhileWordDisappears() {
    answer(QuizRating::Good);
    server_.rows("delete from words where id = :id",
        {{"id", state().cards.last().dueCard.word.id.toStdString()}});
    quiz().pageShown();  // compares the cards with the server
    QVERIFY(waitUntil([&] { return state().total() == 5 || quiz().isBeingReplaced(); }));
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(2));
    QTRY_COMPARE(
        learner_->app->kit.notices.text(), QuizTexts(learner_->app->texts).wordsWithdrawn());
}

/// So that a press that was meant for it rates no other word.
void TestQuizSession::replacesCardOfWithdrawnWord() {
    answer(QuizRating::Good);
    const QString shown = wordId();
    QSignalSpy replaced(&quiz(), &DailyQuiz::cardsReplaced);
    connect(&quiz(), &DailyQuiz::cardsReplaced, &replaced, [&] { QVERIFY(wordId() != shown); });
    server_.rows("delete from words where id = :id", {{"id", shown.toStdString()}});
    quiz().pageShown();
    QTRY_VERIFY(wordId() != shown);
    QCOMPARE(replaced.count(), 1);
}

/// On their pages, for example.
void TestQuizSession::skipsMasteredWords() {
    answer(QuizRating::Good);
    quiz().selectWordRating(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(2));
    auto &words = learner_->app->session->service<WordRepository>();
    resultOf(words.setMastered({.id = wordId()}, true));  // already rated
    QCOMPARE(state().total(), 6);
    quiz().confirmWordRating();
    const QString question = state().question();
    resultOf(words.setMastered({.id = wordId()}, true));
    QCOMPARE(state().total(), 5);
    QVERIFY(state().question() != question);  // the next card has its own time
    WordResponse copy = state().cards.last().dueCard.word;
    const QString id = std::exchange(copy.id, "copy");
    emit words.copied(id, copy);
    copy.mastered = true;
    emit words.changed(copy);
    QCOMPARE(state().total(), 4);
    QCOMPARE(state().index, 2);
    answerAll();
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().failedSaves, 0);
}

/// The server has accepted the rating, but its response arrives after the word was deleted.
void TestQuizSession::savesRatingOfRemovedCard() {
    for (int i = 0; i < 5; ++i) answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(5));
    server_.injectFault({.method = "POST", .path = "/v1/study/review", .delay = 500ms, .times = 1});
    quiz().selectWordRating(QuizRating::Good);
    emit learner_->app->session->service<WordRepository>().removed(wordId());
    QCOMPARE(state().total(), 5);
    QTRY_COMPARE(reviews().size(), size_t(6));
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().failedSaves, 0);
}

void TestQuizSession::doesNotCountWithdrawnWords_data() {
    QTest::addColumn<bool>("leaves");
    QTest::newRow("while it is being answered") << false;
    QTest::newRow("while another tab is open") << true;
}

/// The owner deletes a word of a subscribed wordbook.
void TestQuizSession::doesNotCountWithdrawnWords() {
    QFETCH(bool, leaves);
    server_.rows("update settings set exampleQuizRatio = 100");
    server_.rows(
        "insert or ignore into subscriptions select newId(), a.id, b.id, now() from accounts a, "
        "wordbooks b where a.email = 'a@b.c' and b.system");
    server_.rows(
        "delete from words where userId = (select id from accounts where email = 'a@b.c')");
    quiz().restart();
    QVERIFY(begins());
    size_t rated = 0;
    for (; !state().current()->quiz; ++rated) answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), rated);
    quiz().choose(state().current()->quiz->answer.term);
    server_.rows("delete from words where id = :id", {{"id", wordId().toStdString()}});
    if (leaves) quiz().pageShown();  // compares the cards with the server
    if (leaves) resultOf(learner_->app->session->service<StudyRepository>().quizDeck());
    server_.injectFault({.method = "POST",
        .path = "/v1/study/review",
        .status = 404,
        .body = R"({"code":"NOT_FOUND"})",
        .times = 1});
    quiz().rate(QuizRating::Good);
    QTRY_COMPARE(
        learner_->app->kit.notices.text(), WordDetailTexts(learner_->app->texts).wordUnavailable());
    QVERIFY(!quiz().isBeingReplaced());  // the next question is open already
    answerAll();
    QTRY_VERIFY(!state().committing);
    QVERIFY(begins());
    answerAll();
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().report().goodCount, int(reviews().size()));
}

void TestQuizSession::sendsPendingRatingsAtStart() {
    const std::string today =
        "reviews where studyDate = '" + state().day.studyDate.toStdString() + "'";
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    quiz().selectWordRating(QuizRating::Good);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    server_.clearFaults();
    learner_->start();
    QVERIFY(learner_->comesTo("/words"));
    QTRY_COMPARE(count(today), 1);
}

/// Although the ratings of yesterday haven't been sent yet.
void TestQuizSession::asksAgainWhatFailedYesterday() {
    server_.injectFault({.path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    quiz().selectWordRating(QuizRating::Again);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    server_.forward(24h);
    openQuizElsewhere();  // which chooses the words of today
    restartProgram();
    QCOMPARE(state().day.doneToday, 0);
    QCOMPARE(state().total(), 6);
}

void TestQuizSession::asksNothingThatWasKnownLastNight_data() {
    QTest::addColumn<dev::Fault>("fault");
    QTest::newRow("while its ratings arrive slowly") << dev::Fault{.delay = 700ms};
    QTest::newRow("although its ratings don't arrive")
        << dev::Fault{.drop = dev::Fault::BeforeWork};
}

void TestQuizSession::asksNothingThatWasKnownLastNight() {
    QFETCH(dev::Fault, fault);
    fault.path = "/v1/study/review";
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    QStringList known;
    for (int card = 0; card < 5; ++card) {
        known += wordId();
        answer(QuizRating::Easy);
    }
    const auto &unsent = learner_->app->session->service<PendingReviewStore>();
    QTRY_COMPARE(unsent.load().size(), 5);
    server_.clearFaults();
    server_.forward(24h);
    server_.injectFault(fault);
    restartProgram();
    QCOMPARE(state().day.doneToday, 0);
    QCOMPARE(state().total(), 6);
    QVERIFY(!state().asksAny(known));
}

/// It was offline last night, and the words of today were chosen before.
void TestQuizSession::followsLateRatingsOfAnotherDevice() {
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    const QString known = wordId();
    answer(QuizRating::Easy);
    const QString forgotten = wordId();
    answer(QuizRating::Again);
    comeToTomorrow();
    openQuizElsewhere();
    QuizSession &there = quizElsewhere();
    there.clock = quiz().clock;
    QVERIFY(there.state().asksAny({known}) && there.state().asksAny({forgotten}));

    server_.clearFaults();
    learner_->app->session->service<QuizDueCount>().refresh();
    QTRY_VERIFY(learner_->app->session->service<PendingReviewStore>().isEmpty());
    const auto askedAs = [&] {
        const auto same = [&](const QuizCard &card) { return card.dueCard.word.id == forgotten; };
        return std::ranges::find_if(there.state().cards, same)->dueCard.progress;
    };
    there.pageShown();
    QTRY_VERIFY(!there.state().asksAny({known}));
    QTRY_COMPARE((there.loadIfStale(), there.state().total()), 6);  // with another one instead
    QCOMPARE(
        askedAs(), *resultOf(other_->app->session->service<StudyRepository>().progress(forgotten)));
}

/// As many as among the first ones.
void TestQuizSession::asksNewWordsAlsoWithMoreCards() {
    server_.rows("update settings set sessionSize = 10, newMixMode = 'manual', newCardRatio = 50");
    server_.rows("update progress set cardState = 2, nextReview = '2026-01-01T00:00:00.000Z'");
    const auto countNew = [this] {
        return std::ranges::count(state().cards, 0,
            [](const QuizCard &card) { return card.dueCard.progress.reviewCount; });
    };
    server_.rows("delete from decks");
    quiz().restart();
    QVERIFY(begins());
    QCOMPARE(state().total(), 10);
    QCOMPARE(countNew(), 5);
    for (int card = 0; card < 5; ++card) answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(5));
    server_.rows("update settings set sessionSize = 16");
    quiz().restart();
    QVERIFY(begins());
    QCOMPARE(state().total(), 11);
    const auto ratedNew =
        std::ranges::count(reviews(), 1, [](const auto &each) { return int(each["isNew"]); });
    QCOMPARE(countNew() + ratedNew, 8);
}

void TestQuizSession::countsAnswersOfLeftCards() {
    server_.rows("update settings set exampleQuizRatio = 100");
    quiz().restart();
    QVERIFY(begins());
    const auto choose = [this](bool correctly) {
        const ExampleQuizCard &card = *state().current()->quiz;
        quiz().choose((correctly ? card.answer : card.distractors[0]).term);
    };
    const auto ratings = [this] {
        QList<int> ratings;
        for (const auto &review : reviews()) ratings += review["quality"].get<int>();
        return ratings;
    };
    choose(true);
    // sends what is pending, but this rating isn't final
    QuizDueCount &due = learner_->app->session->service<QuizDueCount>();
    due.refresh();
    QTRY_VERIFY(!due.isBeingReplaced());
    quiz().rate(QuizRating::Easy);
    QTRY_COMPARE(ratings(), QList({4}));

    choose(false);
    restartProgram();
    QTRY_COMPARE(ratings(), QList({4, 1}));
    QCOMPARE(state().total(), 4);
    choose(true);
    quiz().restart();
    QVERIFY(begins());
    QTRY_COMPARE(ratings(), QList({4, 1, 3}));

    server_.rows("update settings set exampleQuizRatio = 0, writingQuizRatio = 100");
    restartProgram();
    while (state().remainingCards() > 1) answer(QuizRating::Easy);
    quiz().submitWriting("", true);
    quiz().setWritingVerdict(false);
    restartProgram();
    QVERIFY(state().day.dailyGoalReached);
    QTRY_COMPARE(ratings(), QList({4, 1, 3, 4, 4, 2}));
}

/// The learner was looking at the card before it meanwhile.
void TestQuizSession::answerCanBeChangedAfterOfflineReload() {
    server_.rows("update settings set writingQuizRatio = 100");
    quiz().restart();
    QVERIFY(begins());
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(1));
    quiz().submitWriting(state().current()->dueCard.word.term, true);
    quiz().goBack();
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    quiz().restart();
    quiz().loadIfStale();
    QTRY_VERIFY(!quiz().isBeingReplaced());
    quiz().goForward();
    quiz().setWritingVerdict(false);
    const size_t before = server_.requests("POST", "/v1/study/review").size();
    quiz().rate(state().earnedRating());
    QTRY_VERIFY(server_.requests("POST", "/v1/study/review").size() > before);
    server_.clearFaults();
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(3));
    QCOMPARE(std::ranges::count(
                 reviews(), dev::Json(2), [](const auto &each) { return each["quality"]; }),
        1);
}

/// The learner was looking at the card before it meanwhile.
void TestQuizSession::answerCountsBeforeNextCards() {
    server_.rows("update settings set exampleQuizRatio = 100");
    quiz().restart();
    QVERIFY(begins());
    answer(QuizRating::Good);
    quiz().choose(state().current()->quiz->distractors[0].term);
    quiz().goBack();
    learner_->app->texts.setLocale(AppLocale::en);
    QVERIFY(begins());
    QCOMPARE(state().day.priorCards.size(), 2);
}

void TestQuizSession::ratesLastCardOffline_data() {
    QTest::addColumn<bool>("pressed");
    QTest::addColumn<QString>("elsewhere");
    QTest::newRow("the learner retries") << true << "";
    QTest::newRow("sent with the next count of due words") << false << "";
    QTest::newRow("given up, since another device has rated the word") << false << "rated";
    QTest::newRow("sent instead of a time-out on another device") << false << "timed out";
}

void TestQuizSession::ratesLastCardOffline() {
    QFETCH(bool, pressed);
    QFETCH(QString, elsewhere);
    server_.rows("update settings set exampleQuizRatio = 100");
    quiz().restart();
    QVERIFY(begins());
    while (state().remainingCards() > 1) answer(QuizRating::Good);
    QVERIFY(state().current()->quiz);
    QTRY_COMPARE(reviews().size(), size_t(5));
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    const QString word = wordId();
    answer(QuizRating::Good);
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().failedSaves, 1);
    quiz().retryFailedSaves();
    QVERIFY(state().committing);
    QTRY_COMPARE(state().failedSaves, 1);
    QTRY_VERIFY(!state().committing);
    if (elsewhere == "timed out")
        elsewhere = timeOutReviewId(
            learner_->app->session->userId, {.studyDate = state().day.studyDate, .wordId = word});
    if (!elsewhere.isEmpty()) {
        studyAllWords(server_);
        server_.rows(R"(
            insert into reviews select r.userId, :id, 1, w.termId, studyDate, at, cardType, 1, null, 0, 0, 0, null, null
            from reviews r, wordTerms w where wordId = :word and studyDate = :day limit 1)",
            {{"id", elsewhere.toStdString()}, {"word", word.toStdString()},
                {"day", state().day.studyDate.toStdString()}});
        server_.rows(R"(
            insert or ignore into progress select newId(), userId, studyId, 1, 0, 5, 2.5, 0, 0, 0, at, 0, at, 1, 0, 1
            from reviews where reviewId = :id)",
            {{"id", elsewhere.toStdString()}});
    }
    server_.clearFaults();
    if (pressed) quiz().retryFailedSaves();
    else learner_->app->session->service<QuizDueCount>().refresh();
    QTRY_COMPARE((quiz().loadIfStale(), state().failedSaves), 0);
    QCOMPARE(reviews().size(), size_t(6));
}

void TestQuizSession::rejectedRatingNeedsNewSession() {
    server_.injectFault({.method = "POST",
        .path = "/v1/study/review",
        .delay = 100ms,
        .status = 400,
        .body = R"({"code":"INVALID_INPUT"})",
        .times = 1});
    answerAll();
    QTRY_VERIFY(!state().committing);
    QCOMPARE(state().failedSaves, 1);
    QVERIFY(state().reviewReloadRequired);
    QCOMPARE(reviews().size(), size_t(5));
    quiz().retryFailedSaves();
    QVERIFY(begins());
    QCOMPARE(state().total(), 1);  // this word is due again
}

void TestQuizSession::toleratesClockAheadByADay() {
    const QString day = state().day.studyDate;
    quiz().clock = [] { return momentNow() + 24h; };
    quiz().restart();
    QVERIFY(begins());
    const int number = state().sessionNumber;
    for (int i = 0; i < 5; ++i) quiz().pageShown();
    QTest::qWait(200);
    QCOMPARE(state().sessionNumber, number);
    QVERIFY(!quiz().isBeingReplaced());
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(1));
    QCOMPARE(state().day.studyDate, day);
}

void TestQuizSession::comeToTomorrow() {
    quiz().clock = [tomorrow = momentNow() + 24h] { return tomorrow; };
    server_.forward(24h);
}

void TestQuizSession::startsNewQuizOnNewDay() {
    const QString day = state().day.studyDate;
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(1));
    quiz().pageShown();  // compares with other devices
    QTest::qWait(200);
    comeToTomorrow();
    server_.rows("update progress set nextReview = '2026-01-01'");
    quiz().toggleReveal();
    QVERIFY(begins());
    QVERIFY(state().day.studyDate > day);
    QCOMPARE(state().total(), 6);
    QCOMPARE(learner_->textOf("notice"), QuizTexts(learner_->app->texts).newDay());
    QCOMPARE(learner_->app->session->service<QuizDueCount>().state().count, 6);
    QCOMPARE(state().day.doneToday, 0);
    QCOMPARE(reviews().size(), size_t(0));
    answerAll();  // also the word of yesterday
    QTRY_COMPARE(reviews().size(), size_t(6));
}

/// As when a word card is turned.
void TestQuizSession::firstChoiceStartsNewDay() {
    server_.rows("update settings set exampleQuizRatio = 100");
    quiz().restart();
    QVERIFY(begins());
    while (state().current()->cardType != QuizCardKind::Example) answer(QuizRating::Good);
    const QString day = state().day.studyDate;
    comeToTomorrow();
    quiz().choose(state().current()->quiz->answer.term);
    QVERIFY(begins());
    QVERIFY(state().day.studyDate > day);
}

/// The learner has chosen 3 o'clock. Half an hour after the change it is 3:30 in spring, and 2:30
/// for the second time in autumn.
void TestQuizSession::daysBeginAtSameHourAfterClockChange() {
    const auto restore = qScopeGuard([before = qgetenv("TZ")] {
        qputenv("TZ", before);
        tzset();
    });
    qputenv("TZ", "Europe/Berlin");
    tzset();
    server_.rows("update sessions set accessUntil = '2099-01-01', refreshUntil = '2099-01-01'");
    auto &study = learner_->app->session->service<StudyRepository>();
    const auto now = [] { return DateTime::now().local(); };
    const auto wait = [&](std::chrono::seconds time) {
        server_.forward(time);
        resultOf(study.streakDays());  // sets the clock
    };
    const auto day = [&] {
        return now().date().addDays(now().time().hour() < 3 ? -1 : 0).toString(Qt::ISODate);
    };
    resultOf(study.updateSettings(
        {.notificationHour = 3 + 9 - now().offsetFromUtc() / 3600, .notificationMinute = 0}));
    for (int change = 0; change < 2; ++change) {
        const auto next = QTimeZone("Europe/Berlin").nextTransition(now()).atUtc;
        wait(std::chrono::seconds(now().secsTo(next)) - 30min);
        quiz().restart();
        QVERIFY(begins());
        QCOMPARE(state().day.studyDate, day());
        wait(1h);
        quiz().pageShown();
        QVERIFY(begins());
        QCOMPARE(state().day.studyDate, day());
    }
}

/// The remaining cards stay until the server has new ones. Their ratings count for the new day.
void TestQuizSession::goesOnOfflineOnNewDay() {
    const QString day = state().day.studyDate;
    for (int card = 0; card < 2; ++card) answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(2));
    comeToTomorrow();
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    const QString next = wordId();
    quiz().selectWordRating(QuizRating::Good);
    QVERIFY(begins());
    QCOMPARE(state().total(), 4);
    QCOMPARE(wordId(), next);
    QVERIFY(state().day.studyDate > day);
    QCOMPARE(learner_->textOf("notice"), QuizTexts(learner_->app->texts).newDay());
    answer(QuizRating::Good);
    QCOMPARE(state().index, 1);

    server_.clearFaults();
    quiz().pageShown();  // back from another page
    QVERIFY(begins());
    QCOMPARE(state().total(), 5);
    QTRY_COMPARE(reviews().size(), size_t(1));
    QCOMPARE(reviews()[0]["wordId"], next.toStdString());
}

/// Whose ratings arrive after the first one of today.
void TestQuizSession::countsOfflineDayForStreak() {
    auto &study = learner_->app->session->service<StudyRepository>();
    const int before = resultOf(study.streakDays());
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    answer(QuizRating::Good);
    comeToTomorrow();
    quiz().pageShown();
    QVERIFY(begins());
    server_.clearFaults();
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .delay = std::chrono::milliseconds(300)});
    answer(QuizRating::Good);
    QTRY_VERIFY(learner_->app->session->service<PendingReviewStore>().isEmpty());
    QTRY_COMPARE(quiz().streak(), before + 2);
}

/// Only the cards that were left can be answered without a connection.
void TestQuizSession::findsRestOfDayAfterOfflineNight() {
    for (int card = 0; card < 2; ++card) answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(2));
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    comeToTomorrow();
    quiz().toggleReveal();
    QVERIFY(begins());
    QCOMPARE(state().total(), 4);
    answerAll();
    QTRY_VERIFY(!state().committing);
    QVERIFY(!state().wantsWords());

    server_.clearFaults();
    quiz().retryFailedSaves();
    QVERIFY(begins());
    QCOMPARE(state().total(), 2);
    QCOMPARE(state().day.doneToday, 4);
}

/// The report of a finished day counts the ratings that are still on their way.
void TestQuizSession::reportsUnsentRatingsAfterRestart() {
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    const int total = state().total();
    answerAll();
    QTRY_COMPARE(state().failedSaves, total);
    restartProgram();
    QCOMPARE(state().body(), QuizBody::GoalReached);
    const QuizSessionReportStats report = state().report();
    QCOMPARE(report.newCount + report.reviewCount, total);
    QCOMPARE(report.goodCount, total);
    QVERIFY(state().day.todayStats);
}

/// The server doesn't have the ratings yet that count for the new day.
void TestQuizSession::lateResponseChoosesNoWords() {
    comeToTomorrow();
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    server_.injectFault({.path = "/v1/study/quiz-deck", .delay = 7s, .times = 1});
    quiz().toggleReveal();
    QVERIFY(begins());
    for (int card = 0; card < 3; ++card) answer(QuizRating::Good);
    QTest::qWait(3000);
    QCOMPARE(count("decks where studyDate = '" + state().day.studyDate.toStdString() + "'"), 0);
    server_.clearFaults();
    answer(QuizRating::Good);
    QVERIFY(begins());
    QCOMPARE(state().dayTotal(), 6);
}

/// Such as a word that was marked as mastered.
void TestQuizSession::goesOnOfflineAfterChange() {
    answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(1));
    const QString next = wordId();
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    quiz().restart();
    quiz().loadIfStale();
    QTRY_VERIFY(!quiz().isBeingReplaced());
    QCOMPARE(quiz().status(), ViewModel::Ready);
    QCOMPARE(wordId(), next);
    answer(QuizRating::Good);
    QCOMPARE(state().index, 2);
}

/// Although another device has rated the word today.
void TestQuizSession::keepsOfflineRatingOfEarlierDay() {
    const QString word = wordId();
    const auto ofThatDay =
        "reviews where studyDate = '" + state().day.studyDate.toStdString() + '\'';
    server_.injectFault(
        {.method = "POST", .path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    quiz().selectWordRating(QuizRating::Again);
    QVERIFY(reaches(WordReviewSaveState::Failed));
    server_.clearFaults();
    comeToTomorrow();
    openQuizElsewhere();
    QuizSession &there = quizElsewhere();
    there.clock = quiz().clock;
    bool isRated = false;
    while (!there.state().isComplete()) {
        isRated |= there.state().current()->dueCard.word.id == word;
        there.selectWordRating(QuizRating::Easy);
        there.confirmWordRating();
    }
    QVERIFY(isRated);
    QTRY_VERIFY(!there.state().committing);
    quiz().retryWordRating();
    QTRY_COMPARE(count(ofThatDay), 1);
}

/// Also if the report is just looked at.
void TestQuizSession::newDayEndsReport() {
    answerAll();
    QTRY_VERIFY(!state().committing);
    const int number = state().sessionNumber;
    quiz().timePassed();
    QTest::qWait(200);
    QCOMPARE(state().sessionNumber, number);
    comeToTomorrow();
    quiz().timePassed();
    QVERIFY(begins());
    QCOMPARE(state().total(), 6);
}

void TestQuizSession::countsRatingsAfterMidnight_data() {
    QTest::addColumn<QuizCardKind>("cardType");
    QTest::newRow("word") << QuizCardKind::Word;
    QTest::newRow("example") << QuizCardKind::Example;
    QTest::newRow("writing") << QuizCardKind::Writing;
}

/// The card was turned or answered on the previous day.
void TestQuizSession::countsRatingsAfterMidnight() {
    QFETCH(QuizCardKind, cardType);
    server_.rows(cardType == QuizCardKind::Example ? "update settings set exampleQuizRatio = 100"
            : cardType == QuizCardKind::Writing    ? "update settings set writingQuizRatio = 100"
                                                   : "update settings set exampleQuizRatio = 0");
    quiz().restart();
    QVERIFY(begins());
    while (state().current()->cardType != cardType) answer(QuizRating::Good);
    const QString word = wordId();
    const std::string rated =
        "history join wordTerms using (termId) where quality = 3 and wordId = '" +
        word.toStdString() + "' and studyDate = '" + state().day.studyDate.toStdString() + "'";
    if (cardType == QuizCardKind::Word) quiz().toggleReveal();
    if (cardType == QuizCardKind::Example) quiz().choose(state().current()->quiz->answer.term);
    if (cardType == QuizCardKind::Writing)
        quiz().submitWriting(state().current()->dueCard.word.term, true);
    comeToTomorrow();
    if (cardType != QuizCardKind::Word) quiz().pageShown();  // back from another page
    if (cardType == QuizCardKind::Word) {
        quiz().selectWordRating(QuizRating::Good);
        QVERIFY(reaches(WordReviewSaveState::Saved));
        QCOMPARE(wordId(), word);  // and can still be changed
        quiz().confirmWordRating();
    } else {
        quiz().rate(QuizRating::Good);
    }
    QVERIFY(begins());
    QCOMPARE(count(rated), 1);
    QCOMPARE(state().day.doneToday, 0);
}

void TestQuizSession::survivesExpiredSession() {
    server_.rows("update sessions set accessUntil = '2026-01-01'");
    answer(QuizRating::Good);  // refreshes the session
    QTRY_COMPARE(reviews().size(), size_t(1));

    const QString day = state().day.studyDate;
    server_.rows("delete from sessions");
    answer(QuizRating::Good);
    QVERIFY(learner_->comesTo("/login"));
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    QTRY_COMPARE(reviews().size(), size_t(2));
    QCOMPARE(state().total(), 6);  // continues at the same card
}

void TestQuizSession::asksNewWordsWhenAllAreDone() {
    const std::string entry = server_.rows(
                          "select dictionaryEntryId as id from words where term = '猫'")[0]["id"],
                      me = "(select id from accounts where email = 'a@b.c')";
    server_.rows("delete from words where userId = " + me);
    server_.rows("delete from subscriptions where subscriberId = " + me);
    server_.rows("delete from decks where userId = " + me);
    quiz().restart();
    QVERIFY(begins());
    QVERIFY(state().isComplete() && !state().day.dailyGoalReached);
    auto &words = learner_->app->session->service<WordRepository>();
    words
        .create({.dictionaryEntryId = QString::fromStdString(entry),
            .meaning = "cat",
            .reading = "ねこ",
            .term = "猫"})
        .detach();
    QVERIFY(begins());
    QCOMPARE(state().total(), 1);
    QCOMPARE(state().current()->dueCard.word.term, "猫");

    answerAll();
    QTRY_VERIFY(!state().committing);
    server_.rows("update settings set sessionSize = 2");
    // makes the word due again
    server_.rows("update progress set nextReview = '2026-01-01' where userId = " + me);
    const std::string dog =
        server_.rows("select dictionaryEntryId as id from words where term = '犬'")[0]["id"];
    words
        .create({.dictionaryEntryId = QString::fromStdString(dog),
            .meaning = "dog",
            .reading = "いぬ",
            .term = "犬"})
        .detach();
    // the report may be loaded again before the word is there
    QTRY_VERIFY((quiz().loadIfStale(), state().remainingCards() == 1));
    QCOMPARE(state().current()->dueCard.word.term, "犬");
}

/// From a teacher or another device, for example.
void TestQuizSession::asksWordsThatComeMeanwhile() {
    studyAllWords(server_);
    for (const std::string table : {"subscriptions", "decks", "mastered"})
        server_.rows("delete from " + table);
    server_.rows(R"(
        insert into mastered select userId, termId, now() from words
        where userId = (select id from accounts where email = 'a@b.c') limit -1 offset 2)");
    quiz().restart();
    QVERIFY(begins());
    QCOMPARE(state().total(), 2);
    server_.rows("delete from mastered");
    answerAll();
    QTRY_VERIFY((quiz().loadIfStale(), state().total() == 4));
}

void TestQuizSession::appliesTimeLimitFromNextCard() {
    auto &study = learner_->app->session->service<StudyRepository>();
    study.updateSettings({.timeLimitSeconds = 10}).detach();
    QVERIFY(begins());  // before the first answer
    QVERIFY(state().isTimed());
    quiz().toggleReveal();
    resultOf(study.updateSettings({.timeLimitSeconds = 5}));
    QCOMPARE(state().timeLimitSeconds, 10);
    resultOf(study.updateSettings({.timeLimitSeconds = 0}));  // somebody needs more time
    QVERIFY(!state().isTimed());
    answer(QuizRating::Good);
    QTest::qWait(200);
    QCOMPARE(state().index, 1);  // the session continues
    QVERIFY(!state().isTimed());
    answerAll();
    QTRY_VERIFY(!state().committing);
    QVERIFY(!state().day.dailyGoalReached);  // the report stays until the page is opened again
    quiz().pageShown();
    QVERIFY(begins());
    QVERIFY(state().day.dailyGoalReached);
}

/// As somebody expects who switches off writing in the middle of the quiz.
void TestQuizSession::appliesKindsOfCardsFromNextCard() {
    const auto written = [this] {
        return std::ranges::count(state().cards, QuizCardKind::Writing, &QuizCard::cardType);
    };
    answer(QuizRating::Good);
    quiz().toggleReveal();
    const QString word = wordId();
    resultOf(learner_->app->session->service<StudyRepository>().updateSettings(
        {.writingQuizRatio = 100}));
    QCOMPARE(wordId(), word);
    QVERIFY(state().revealed && !quiz().isBeingReplaced());
    answer(QuizRating::Good);
    QVERIFY(begins());
    QCOMPARE(state().dayPosition(), 3);
    QCOMPARE(state().dayTotal(), 6);
    QVERIFY(written() > 0);
    {
        const ScreenReader reader;  // nobody can write by hand with one
        QVERIFY(begins());
        QCOMPARE(written(), 0);
    }
    QVERIFY(begins());
    QVERIFY(written() > 0);
    resultOf(
        learner_->app->session->service<StudyRepository>().updateSettings({.writingQuizRatio = 0}));
    QVERIFY(begins());
    QCOMPARE(state().dayPosition(), 3);
    QCOMPARE(written(), 0);
}

void TestQuizSession::appliesSettingsOfAnotherDevice() {
    answerAll();
    QTRY_VERIFY(!state().committing);
    server_.rows("update settings set sessionSize = 8");
    quiz().pageShown();
    QVERIFY(begins());
    QCOMPARE(state().total(), 2);
    QCOMPARE(state().dayTotal(), 8);
}

void TestQuizSession::showsEditedMeaning() {
    quiz().toggleReveal();
    auto &words = learner_->app->session->service<WordRepository>();
    const int number = state().sessionNumber;
    resultOf(words.update(wordId(), {.meaning = "what it really means"}));
    QCOMPARE(state().current()->dueCard.word.meaning, "what it really means");
    QVERIFY(state().revealed);
    QCOMPARE(state().sessionNumber, number);

    server_.rows(
        "update words set meaning = 'corrected elsewhere', meaningKo = null where id = :id",
        {{"id", wordId().toStdString()}});
    quiz().pageShown();
    QTRY_COMPARE(state().current()->dueCard.word.meaning, "corrected elsewhere");
    QCOMPARE(state().sessionNumber, number);
}

void TestQuizSession::asksCorrectedWord_data() {
    QTest::addColumn<bool>("answered");
    QTest::newRow("before the answer") << false;
    QTest::newRow("after the answer") << true;
}

/// The sentence of a question has the former term: its choices stay as they were, or it is
/// replaced.
void TestQuizSession::asksCorrectedWord() {
    QFETCH(bool, answered);
    server_.rows("update settings set exampleQuizRatio = 100");
    quiz().restart();
    QVERIFY(begins());
    while (!state().current()->quiz) answer(QuizRating::Good);
    const ExampleChoice asked = state().current()->quiz->answer;
    if (answered) quiz().choose(asked.term);
    auto &words = learner_->app->session->service<WordRepository>();
    resultOf(
        words.update(wordId(), {.meaning = "to correct", .reading = "ただす", .term = "正す"}));
    const QuizCard &card = *state().current();
    QCOMPARE(card.dueCard.word.term, "正す");
    QCOMPARE(card.cardType, answered ? QuizCardKind::Example : QuizCardKind::Word);
    if (answered) QCOMPARE(card.quiz->answer, asked);
    else QCOMPARE(card.examples, QList<ExampleSentence>());
    quiz().rate(QuizRating::Good);
}

void TestQuizSession::signOutWaitsForLastRating() {
    const std::string day = state().day.studyDate.toStdString();
    server_.injectFault({.method = "POST", .path = "/v1/study/review", .delay = 300ms});
    quiz().selectWordRating(QuizRating::Good);
    learner_->app->auth.signOut().detach();
    QVERIFY(learner_->comesTo("/login"));
    QCOMPARE(count("reviews where studyDate = '" + day + "'"), 1);
}

void TestQuizSession::showsEarlierCardsOfDay() {
    for (int i = 0; i < 2; ++i) answer(QuizRating::Good);
    QTRY_COMPARE(reviews().size(), size_t(2));
    quiz().restart();
    QVERIFY(begins());
    const auto sees = [&](int prior, bool revealed) {
        return state().viewingPriorIndex == prior && state().revealed == revealed;
    };
    quiz().goBack();
    QVERIFY(sees(1, true));
    quiz().rate(QuizRating::Good);  // a hidden card
    quiz().selectWordRating(QuizRating::Good);
    quiz().goBack();
    QVERIFY(sees(0, true));
    QVERIFY(!state().canGoBack());
    QCOMPARE(state().dayPosition(), 1);
    quiz().goForward();
    quiz().goForward();
    QVERIFY(sees(-1, false));
    QVERIFY(!state().isReviewingAnswered());
    QCOMPARE(state().dayPosition(), 3);
}

QTEST_MAIN(TestQuizSession)
#include "test_quiz_session.moc"
