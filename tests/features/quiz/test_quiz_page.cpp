#include "assistive_technology.h"
#include "data/api/words_api.h"
#include "data/repositories/word_repository.h"
#include "features/quiz/quiz_session.h"
#include "learner.h"
#include "long_double_click.h"
#include "quiz_texts.h"
#include "result_of.h"
#include "session.h"
#include "ui/reports/report_sheets.h"

/// The quiz page with one card of each type.
class TestQuizPage : public QObject {
    Q_OBJECT
private slots:
    void init();
    void worksByKeyboard();
    void digitsRate();
    void arrowsLeadToTheOtherButton();
    void enterSubmitsHandwriting();
    void saysWhichWordIsMastered();
    void saysAnswerOfTurnedCard();
    void saysFirstCardOnce();
    void saysCardShownByArrow();
    void saysWhetherHandwritingCounts();
    void focusReturnsToCard();
    void digitsSelectChoices();
    void clozeCardTellsWhichWordIsMeant();
    void keysScrollTheAnswer();
    void showsSentenceWithEveryChoice_data();
    void showsSentenceWithEveryChoice();
    void leavesSpaceToWrite_data();
    void leavesSpaceToWrite();
    void disabledArrowDoesNotFlip();
    void ratingMovesNothing_data();
    void ratingMovesNothing();
    void answerMovesNothing();
    void repeatedPressStartsNothing();
    void repeatedKeySkipsNothing_data();
    void repeatedKeySkipsNothing();
    void timerPausesWhileHidden_data();
    void timerPausesWhileHidden();
    void timeWaitsForWhoeverIsAway();
    void lateAnswerDoesNotRateNextCard();
    void keyboardWorksAfterTimeLimit();
    void sideBarWorksWhileCardsAreReplaced();
    void reportWorksWhileItIsReplaced();
    void keyboardWorksAfterReport();
    void reportEndsWithItsDay();
    void handwritingStaysWhileOthersAreShown();
    void theAnswerIsNotReadAloudBeforeTheCardIsTurned();
    void tellsWordsWrittenAlikeApart();
    void dropsLateVerdict();
    void answeredCardOutlivesLanguageChange_data();
    void answeredCardOutlivesLanguageChange();
    void openQuestionKeepsItsChoices();
    void beginnerIsLedToFirstWord();
    void saysThatWordbookIsGone();
    void shortDayAddsToWordbookOfQuiz();
    void comesBackToShortDayByKeyboard();
    void shortDayOffersNewWords();
    void cleanupTestCase() { learner_.reset(); }

private:
    QuizSession &quiz() const { return learner_->app->session->service<QuizSession>(); }
    const QuizSessionState &state() const { return quiz().state(); }
    void comeTo(const char *settings, const QString &key);
    void comeToClozeCard() {
        server_.rows(
            "delete from words where dictionaryEntryId not in (select dictionaryEntryId from "
            "examples)");
        comeTo("exampleQuizRatio = 100, writingQuizRatio = 0", "quiz-example-choice-0");
    }
    void press(std::initializer_list<Qt::Key> keys) {
        for (const Qt::Key key : keys) learner_->pressKey(key), learner_->window.grabWindow();
    }
    QRectF place(const char *key) const {
        const QQuickItem *item = learner_->find(key);
        return item ? item->mapRectToScene({0, 0, item->width(), item->height()}) : QRectF();
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestQuizPage::init() {
    failOnWarnings();
    learner_.reset();
    server_.rows("delete from accounts where email = 'a@b.c'");
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestQuizPage::comeTo(const char *settings, const QString &key) {
    server_.rows(std::string("update settings set writingQuizEnabled = 1, ") + settings);
    learner_->app->router.go("/quiz");
    QVERIFY(learner_->sees(key));
    learner_->window.grabWindow();
}

void TestQuizPage::worksByKeyboard() {
    // which support no other type of card
    server_.rows(
        "delete from words where term not glob '*[一-龠]*' or dictionaryEntryId not in (select "
        "dictionaryEntryId from examples)");
    comeTo("sessionSize = 6, exampleQuizRatio = 34, writingQuizRatio = 33", "quiz-next-card");
    QSet<QuizCardKind> kinds;
    while (!state().isComplete()) {
        const int index = state().index;
        const QuizCardKind kind = state().current()->cardType;
        kinds += kind;
        if (kind == QuizCardKind::Word) {
            press({Qt::Key_Space});
            QVERIFY(state().revealed);
            press({Qt::Key_Down, Qt::Key_Left, Qt::Key_Space});
            QCOMPARE(state().currentRating(), QuizRating::Hard);
            // after the rating was saved
            QTRY_VERIFY(learner_->find("quiz-word-confirm-next")->property("ringed").toBool());
        } else {
            press({Qt::Key_Down, Qt::Key_Space});  // the first choice, or "Don't know"
            QVERIFY(state().revealed || state().shownVerdict());
        }
        press({Qt::Key_Space});  // Next
        QCOMPARE(state().index, index + 1);
    }
    QCOMPARE(kinds.size(), 3);
    QVERIFY(learner_->sees("quiz-report-feedback"));
    const QDateTime start(QDate::currentDate(), QTime(0, 0), Qt::UTC);  // 9 o'clock in Korea
    const QQuickItem &next = *learner_->find("quiz-report-next");
    const QString nextDay = start.toLocalTime().toString("HH:mm");
    QCOMPARE(next.property("value"), nextDay);
    QCOMPARE(server_
                 .rows("select * from reviews where studyDate = :day",
                     {{"day", state().day.studyDate.toStdString()}})
                 .size(),
        size_t(6));
    const ScreenReader reader;
    QStringList read;
    for (int i = 0; i < 8; ++i) {
        press({Qt::Key_Down});
        read += QAccessible::queryAccessibleInterface(learner_->window.activeFocusItem())
                    ->text(QAccessible::Name);
    }
    QVERIFY(read.contains(next.property("text").toString() + " " + nextDay));
    learner_->press("quiz-report-accuracy-value");
    QTRY_VERIFY(reader.announced.join("").contains(QuizTexts(learner_->app->texts).hard() + " "));
}

void TestQuizPage::digitsRate() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-good");
    for (const Qt::Key key : {Qt::Key_1, Qt::Key_2, Qt::Key_3, Qt::Key_4}) {
        const int index = state().index;
        press({Qt::Key_5, key});
        QCOMPARE(state().currentRating(), QuizRating::Value(key - Qt::Key_0));
        press({Qt::Key_1});  // the rating is final
        QCOMPARE(state().currentRating(), QuizRating::Value(key - Qt::Key_0));
        QTRY_COMPARE(state().wordReviewSaveState, WordReviewSaveState::Saved);
        const auto *next =
            QAccessible::queryAccessibleInterface(learner_->window.activeFocusItem());
        QVERIFY(next->text(QAccessible::Description)
                .startsWith(learner_->textOf("quiz-word-selected-rating")));
        press({Qt::Key_Space});
        QCOMPARE(state().index, index + 1);
    }
}

void TestQuizPage::saysWhichWordIsMastered() {
    server_.rows(
        "update reviews set quality = iif(at = (select max(at) from reviews r where r.studyId = "
        "reviews.studyId), 4, 1)");  // Easy once
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-easy");
    while (!state().current()->dueCard.progress.reviewCount) {
        learner_->press("quiz-rate-good");
        learner_->press("quiz-word-confirm-next");
    }
    const QString term = state().current()->dueCard.word.term;
    learner_->press("quiz-rate-easy");
    QVERIFY(learner_->reads("notice", QuizTexts(learner_->app->texts).autoMastered(term)));
}

void TestQuizPage::arrowsLeadToTheOtherButton() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-good");
    press({Qt::Key_4});
    QTRY_VERIFY(learner_->find("quiz-word-choose-again")->isEnabled());
    press({Qt::Key_Left, Qt::Key_Return});
    QVERIFY(state().wordRatingEditing);
    press({Qt::Key_Left, Qt::Key_Return});
    QCOMPARE(state().currentRating(), QuizRating::Good);
    QTRY_VERIFY(learner_->find("quiz-word-choose-again")->isEnabled());
    press({Qt::Key_Left, Qt::Key_Left, Qt::Key_Right, Qt::Key_Return});
    QCOMPARE(state().index, 1);
}

void TestQuizPage::enterSubmitsHandwriting() {
    server_.rows("delete from words where term not glob '*[一-龠]*'");
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 100", "quiz-writing-card");
    press({Qt::Key_Return});
    QVERIFY(!state().shownVerdict());
    learner_->press("writing-canvas");
    press({Qt::Key_Return});
    QTRY_VERIFY(state().shownVerdict());
}

/// The focus stays on the card, so that screen readers wouldn't say its new name.
void TestQuizPage::saysAnswerOfTurnedCard() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-good");
    const ScreenReader reader;
    press({Qt::Key_Return});
    const QString answer = QAccessible::queryAccessibleInterface(learner_->window.activeFocusItem())
                               ->text(QAccessible::Name);
    QVERIFY(answer.contains(state().current()->dueCard.word.meaning));
    QTRY_COMPARE(reader.announced, QStringList(answer));
    press({Qt::Key_Tab, Qt::Key_Backtab});  // the focus says it
    QTest::qWait(50);
    QCOMPARE(reader.announced.count(answer), 1);
}

/// It has the focus.
void TestQuizPage::saysFirstCardOnce() {
    const ScreenReader reader;
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-good");
    QTRY_VERIFY(learner_->find("quiz-card-tap")->hasActiveFocus());
    QTest::qWait(50);
    QVERIFY2(!reader.announced.contains(state().current()->dueCard.word.term),
        qPrintable(reader.announced.join(", ")));
}

/// The focus stays on the arrow.
void TestQuizPage::saysCardShownByArrow() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-good");
    for (const int place : {1, 2}) {
        quiz().rate(QuizRating::Good);
        QTRY_COMPARE(state().index, place);
    }
    const ScreenReader reader;
    learner_->find("quiz-prev-card")->forceActiveFocus(Qt::TabFocusReason);
    press({Qt::Key_Return});
    QTRY_COMPARE(reader.announced.size(), 1);
    QVERIFY(reader.announced[0].contains(state().current()->dueCard.word.meaning));
}

void TestQuizPage::saysWhetherHandwritingCounts() {
    server_.rows("delete from words where term not glob '*[一-龠]*'");
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 100", "quiz-writing-card");
    learner_->press("quiz-writing-dont-know");
    const ScreenReader reader;
    learner_->find("quiz-writing-mark-correct")->forceActiveFocus(Qt::TabFocusReason);
    press({Qt::Key_Return});
    QVERIFY(state().shownVerdict()->correct);
    const auto *verdict = QAccessible::queryAccessibleInterface(learner_->window.activeFocusItem());
    QCOMPARE(verdict->text(QAccessible::Name), QuizTexts(learner_->app->texts).writingCorrect());
    QVERIFY(verdict->state().checked);
    QTest::qWait(50);
    QCOMPARE(reader.announced, QStringList());  // the new label would say the opposite
}

void TestQuizPage::focusReturnsToCard() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-good");
    press({Qt::Key_Space});
    learner_->press("quiz-report-data");
    QVERIFY(learner_->sees("data-error-sheet-cancel"));
    press({Qt::Key_Escape});
    QTRY_VERIFY(learner_->find("quiz-card-tap")->hasActiveFocus());

    learner_->pressKey(Qt::Key_Tab);  // focuses a kanji
    const QQuickItem *kanji = learner_->window.activeFocusItem();
    press({Qt::Key_Space});
    QTRY_VERIFY(learner_->window.activeFocusItem() != kanji);
    press({Qt::Key_Escape});
    QTRY_COMPARE(learner_->window.activeFocusItem(), kanji);
    QTest::qWait(50);
    QCOMPARE(learner_->window.activeFocusItem(), kanji);

    for (int i = 0; i < 4; ++i) press({Qt::Key_Backtab});
    QVERIFY(!learner_->find("quiz-card-tap")->hasActiveFocus());
    learner_->press("desktop-navigation-0");
    learner_->press("desktop-navigation-3");
    QTRY_VERIFY(learner_->find("quiz-card-tap")->hasActiveFocus());

    learner_->find("quiz-rate-easy")->forceActiveFocus(Qt::TabFocusReason);
    for (const auto *link : {"/settings/quiz-stats", "/quiz"}) {
        learner_->app->router.openExternal(link).detach();
        learner_->window.grabWindow();
    }
    QTRY_VERIFY(learner_->find("quiz-card-tap")->hasActiveFocus());
}

void TestQuizPage::digitsSelectChoices() {
    comeToClozeCard();
    // there are three choices, and only the first answer counts
    press({Qt::Key_4, Qt::Key_2, Qt::Key_1});
    QCOMPARE(state().shownTerm(), state().current()->quiz->choices[1].term);
    press({Qt::Key_Space});
    QCOMPARE(state().index, 1);
}

/// Other choices may fit the sentence, too.
void TestQuizPage::clozeCardTellsWhichWordIsMeant() {
    comeToClozeCard();
    const ExampleSentence example = state().current()->quiz->example;
    QVERIFY(!example.meaning->isEmpty() && !example.reading->isEmpty());
    for (const bool answered : {false, true}) {
        const QString told = ScreenReader().read(learner_->window);
        QVERIFY(told.contains(*example.meaning));
        QCOMPARE(told.contains(*example.reading), answered);
        press({Qt::Key_1});
    }
}

void TestQuizPage::keysScrollTheAnswer() {
    comeToClozeCard();
    learner_->resize({1024, 600});
    learner_->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = 3});
    learner_->window.grabWindow();
    press({Qt::Key_1});
    QVERIFY(learner_->find("quiz-example-next")->hasActiveFocus());
    const qreal before = place("quiz-example-blank").y();
    press({Qt::Key_PageDown});
    QVERIFY(place("quiz-example-blank").y() < before);
    press({Qt::Key_Home, Qt::Key_Up});
    QCOMPARE(place("quiz-example-blank").y(), before);
    press({Qt::Key_Down});  // on the card
    QVERIFY(place("quiz-example-blank").y() < before);
}

void TestQuizPage::showsSentenceWithEveryChoice_data() {
    QTest::addColumn<QSize>("size");
    QTest::addColumn<double>("textScale");
    QTest::newRow("low window") << QSize(960, 540) << 1.0;
    QTest::newRow("low and narrow window") << QSize(853, 533) << 1.0;
    QTest::newRow("low window, large text") << QSize(960, 540) << 1.5;
    QTest::newRow("large text") << QSize(1120, 820) << 2.0;
}

void TestQuizPage::showsSentenceWithEveryChoice() {
    QFETCH(QSize, size);
    QFETCH(double, textScale);
    comeToClozeCard();
    learner_->resize(size);
    learner_->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = textScale});
    learner_->window.grabWindow();
    for (const char *key : {"quiz-example-blank", "quiz-example-choice-0", "quiz-example-choice-1",
             "quiz-example-choice-2"}) {
        const QQuickItem *area = learner_->find(key);
        while (!area->inherits("QQuickFlickable")) area = area->parentItem();
        QVERIFY2(area->mapRectToScene(area->boundingRect()).contains(place(key)), key);
    }
}

void TestQuizPage::leavesSpaceToWrite_data() {
    QTest::addColumn<double>("textScale");
    QTest::newRow("usual text") << 1.0;
    QTest::newRow("large text") << 2.0;
    QTest::newRow("largest text") << 3.0;
}

void TestQuizPage::leavesSpaceToWrite() {
    QFETCH(double, textScale);
    server_.rows("delete from words where term not glob '*[一-龠]*'");
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 100", "writing-canvas");
    learner_->resize({960, 510});
    learner_->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = textScale});
    learner_->window.grabWindow();
    const QRectF paper = place("writing-canvas");
    QVERIFY(paper.height() >= 100 && paper.width() >= 240);
    QVERIFY(!paper.intersects(place("quiz-next-card")));
}

void TestQuizPage::disabledArrowDoesNotFlip() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-next-card");
    QVERIFY(!learner_->find("quiz-next-card")->isEnabled());
    learner_->press("quiz-next-card");
    QVERIFY(!state().revealed);
}

void TestQuizPage::ratingMovesNothing_data() {
    QTest::addColumn<double>("textScale");
    QTest::newRow("usual text") << 1.0;
    QTest::newRow("large text") << 2.0;
}

void TestQuizPage::ratingMovesNothing() {
    QFETCH(double, textScale);
    learner_->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = textScale});
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-good");
    const QRectF word = place("study-card-term"),
                 keys = place("quiz-rate-again") | place("quiz-rate-easy");
    learner_->press("quiz-rate-good");
    QVERIFY(learner_->sees("quiz-word-confirm-next"));
    QCOMPARE(place("study-card-term"), word);
    const QRectF after = place("quiz-word-selected-rating") | place("quiz-word-choose-again") |
        place("quiz-word-confirm-next");
    QCOMPARE(after.topLeft(), keys.topLeft());
    QVERIFY(qAbs(after.bottom() - keys.bottom()) < 1 && qAbs(after.right() - keys.right()) < 1);
    QVERIFY(!place("quiz-word-selected-rating").intersects(place("quiz-word-confirm-next")));
}

void TestQuizPage::answerMovesNothing() {
    comeToClozeCard();
    QTest::qWait(50);
    learner_->window.grabWindow();
    const QRectF gap = place("quiz-example-blank"), choice = place("quiz-example-choice-0");
    learner_->press("quiz-example-choice-0");
    QVERIFY(learner_->sees("quiz-example-writing-practice"));
    learner_->window.grabWindow();
    QCOMPARE(place("quiz-example-blank"), gap);
    QCOMPARE(place("quiz-example-choice-0"), choice);
}

void TestQuizPage::repeatedPressStartsNothing() {
    comeTo("sessionSize = 1, exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-easy");
    learner_->press("quiz-rate-easy");
    QVERIFY(learner_->sees("quiz-word-confirm-next"));
    const QRectF next = place("quiz-word-confirm-next");
    learner_->press("quiz-word-confirm-next");
    QVERIFY(learner_->sees("quiz-report-feedback"));
    learner_->window.grabWindow();
    QTest::mouseClick(
        &learner_->window, Qt::LeftButton, {}, QPoint(next.center().x(), next.bottom() - 2));
    QVERIFY(learner_->sees("quiz-listen-replay"));
    QCOMPARE(learner_->location(), "/quiz");
}

void TestQuizPage::repeatedKeySkipsNothing_data() {
    QTest::addColumn<QString>("mix");
    QTest::addColumn<QString>("first");  // pressed before "Next"
    QTest::newRow("word") << "exampleQuizRatio = 0, writingQuizRatio = 0" << "quiz-rate-good";
    QTest::newRow("example") << "exampleQuizRatio = 100, writingQuizRatio = 0"
                             << "quiz-example-choice-0";
    QTest::newRow("writing") << "exampleQuizRatio = 0, writingQuizRatio = 100"
                             << "quiz-writing-dont-know";
}

/// Neither the answer nor the next question.
void TestQuizPage::repeatedKeySkipsNothing() {
    QFETCH(QString, mix);
    QFETCH(QString, first);
    server_.rows(
        "delete from words where term not glob '*[一-龠]*' or dictionaryEntryId not in (select "
        "dictionaryEntryId from examples)");
    comeTo(mix.toUtf8(), first);
    const auto pressTwice = [&] {
        learner_->pressKey(Qt::Key_Return);
        const LongDoubleClick soon;
        learner_->window.grabWindow();
        QTest::keyClick(&learner_->window, Qt::Key_Return);
    };
    if (state().body() == QuizBody::Word) {
        pressTwice();  // on the card
        QVERIFY(state().revealed);
    }
    learner_->find(first)->forceActiveFocus(Qt::TabFocusReason);
    pressTwice();
    QCOMPARE(state().index, 0);
    QVERIFY(state().canAskAi());  // it is answered
    pressTwice();
    QCOMPARE(state().index, 1);
    QVERIFY(!state().revealed && !state().canAskAi());
}

void TestQuizPage::timerPausesWhileHidden_data() {
    QTest::addColumn<std::function<void(Learner &)>>("leave");
    QTest::addColumn<std::function<void(Learner &)>>("comeBack");
    const auto row = [](const char *name, std::function<void(Learner &)> leave,
                         std::function<void(Learner &)> comeBack) {
        QTest::newRow(name) << leave << comeBack;
    };
    row(
        "another tab", [](Learner &learner) { learner.app->router.selectTab(0); },
        [](Learner &learner) { learner.app->router.selectTab(3); });
    row(
        "a sheet", [](Learner &learner) { learner.app->reports->showFeedbackSheet().detach(); },
        [](Learner &learner) { learner.pressKey(Qt::Key_Escape); });
}

void TestQuizPage::timerPausesWhileHidden() {
    QFETCH(std::function<void(Learner &)>, leave);
    QFETCH(std::function<void(Learner &)>, comeBack);
    comeTo(
        "exampleQuizRatio = 0, writingQuizRatio = 0, timeLimitSeconds = 2", "quiz-question-timer");
    leave(*learner_);
    QTest::qWait(2500);
    QCOMPARE(state().index, 0);
    comeBack(*learner_);
    QTRY_COMPARE(state().index, 1);
    QCOMPARE(state().ratings.value(0), Rating::Hard);
}

void TestQuizPage::timeWaitsForWhoeverIsAway() {
    comeTo(
        "exampleQuizRatio = 0, writingQuizRatio = 0, timeLimitSeconds = 1", "quiz-question-timer");
    QTRY_COMPARE(state().index, 2);
    QTest::qWait(1500);
    QCOMPARE(state().index, 2);
    QTest::mouseMove(&learner_->window, {300, 300});
    QTRY_COMPARE(state().index, 3);
}

void TestQuizPage::lateAnswerDoesNotRateNextCard() {
    comeTo(
        "exampleQuizRatio = 0, writingQuizRatio = 0, timeLimitSeconds = 1", "quiz-question-timer");
    const QPoint easy = place("quiz-rate-easy").center().toPoint();
    QTest::mousePress(&learner_->window, Qt::LeftButton, {}, easy);
    QTRY_COMPARE(state().index, 1);
    QTest::mouseRelease(&learner_->window, Qt::LeftButton, {}, easy);
    QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, easy);
    QTest::keyClick(&learner_->window, Qt::Key_4);
    QCOMPARE(state().currentRating(), QuizRating::None);
    press({Qt::Key_4});  // waits a moment, as somebody who has seen the new card
    QCOMPARE(state().ratings.value(1), Rating::Easy);
    QTRY_VERIFY(learner_->find("quiz-word-confirm-next")->property("ringed").toBool());
    press({Qt::Key_Return});
    QCOMPARE(state().index, 2);
}

/// The focus was on a button of the card that is gone.
void TestQuizPage::keyboardWorksAfterTimeLimit() {
    server_.rows(
        "delete from words where dictionaryEntryId not in (select dictionaryEntryId from "
        "examples)");
    comeTo(
        "exampleQuizRatio = 0, writingQuizRatio = 0, timeLimitSeconds = 60", "quiz-question-timer");
    press({Qt::Key_Space});
    learner_->press("quiz-show-examples");
    const ScreenReader reader;
    quiz().timeOut(state().question());
    QCOMPARE(state().index, 1);
    QTRY_VERIFY(reader.announced.contains(QuizTexts(learner_->app->texts).timeUp()));
    QTest::qWait(50);
    press({Qt::Key_Space});
    QVERIFY(state().revealed);
}

/// Only presses on what was replaced may be meant for the card before.
void TestQuizPage::sideBarWorksWhileCardsAreReplaced() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-next-card");
    const int before = state().sessionNumber;
    quiz().restart();
    QVERIFY(waitUntil([&] { return state().sessionNumber > before; }));
    learner_->press(*learner_->find("desktop-navigation-0"));
    QVERIFY(learner_->comesTo("/words"));
}

/// The report is loaded again whenever the learner comes back to it.
void TestQuizPage::reportWorksWhileItIsReplaced() {
    comeTo("sessionSize = 1, exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-easy");
    learner_->press("quiz-rate-easy");
    learner_->press("quiz-word-confirm-next");
    QVERIFY(learner_->sees("quiz-result-history"));
    QQuickItem &history = *learner_->find("quiz-result-history");
    QTest::qWait(1000);  // until presses aren't taken for those of the card any more
    const int before = state().sessionNumber;
    quiz().restart();
    QVERIFY(waitUntil([&] { return state().sessionNumber > before; }));
    learner_->press(history);
    QVERIFY(learner_->comesTo("/settings/quiz-history/" + state().day.studyDate));
}

void TestQuizPage::keyboardWorksAfterReport() {
    comeTo("sessionSize = 1, exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-easy");
    press({Qt::Key_3});
    QTRY_VERIFY(learner_->find("quiz-word-confirm-next"));
    press({Qt::Key_Return});
    QTRY_VERIFY(state().isComplete());
    QAccessibleInterface *focused =
        QAccessible::queryAccessibleInterface(learner_->window.activeFocusItem());
    QVERIFY(focused);
    QTRY_COMPARE(focused->text(QAccessible::Name), QuizTexts(learner_->app->texts).complete());
    learner_->press("quiz-result-history");
    learner_->press("quelta-header-back");
    learner_->app->router.go("/quiz");
    QVERIFY(learner_->sees("quiz-result-history"));
    learner_->find("quiz-ask-ai")->forceActiveFocus(Qt::TabFocusReason);  // passed last
    quiz().clock = [tomorrow = momentNow() + std::chrono::hours(24)] { return tomorrow; };
    server_.forward(std::chrono::hours(24));
    const QQuickItem *page = learner_->app->router.tabStack(3).top()->item();
    page->findChild<QObject *>("quiz-day-timer")->setProperty("interval", 50);
    QVERIFY(learner_->sees("quiz-rate-easy"));
    press({Qt::Key_3});
    QTRY_VERIFY(learner_->find("quiz-word-confirm-next")->property("ringed").toBool());
    press({Qt::Key_Return});
    QTRY_VERIFY(state().isComplete());
}

/// Also while the cards of today are on their way.
void TestQuizPage::reportEndsWithItsDay() {
    comeTo("sessionSize = 1, exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-easy");
    learner_->press("quiz-rate-easy");
    learner_->press("quiz-word-confirm-next");
    QVERIFY(learner_->sees("quiz-result-history"));
    learner_->app->router.go("/words");
    quiz().clock = [tomorrow = momentNow() + std::chrono::hours(24)] { return tomorrow; };
    server_.forward(std::chrono::hours(24));
    server_.injectFault(
        {.path = "/v1/study/quiz-deck", .delay = std::chrono::seconds(1), .times = 1});
    learner_->app->router.go("/quiz");
    QTRY_VERIFY(learner_->find("async-loading-label"));
    QVERIFY(!learner_->find("quiz-result-history"));
    QVERIFY(learner_->sees("quiz-rate-easy"));
}

void TestQuizPage::handwritingStaysWhileOthersAreShown() {
    server_.rows("delete from words where term not glob '*[一-龠]*'");
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 100", "quiz-writing-card");
    const auto isEmpty = [this] {
        return learner_->find("quiz-writing-card")->property("empty").toBool();
    };
    learner_->press("quiz-writing-dont-know");
    learner_->press("quiz-writing-next");
    QCOMPARE(state().index, 1);
    learner_->press("writing-canvas");
    QVERIFY(!isEmpty());
    learner_->press("quiz-prev-card");
    learner_->press("quiz-next-card");
    QCOMPARE(state().index, 1);
    QTest::qWait(50);
    QVERIFY(!isEmpty());
    learner_->press("quiz-writing-dont-know");
    learner_->press("quiz-writing-next");
    QTRY_VERIFY(isEmpty());
}

void TestQuizPage::theAnswerIsNotReadAloudBeforeTheCardIsTurned() {
    server_.rows(
        "update words set reading = 'よみかた', meaning = 'its meaning', meaningKo = null");
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-card-tap");
    for (const bool turned : {false, true}) {
        const QString told = ScreenReader().read(learner_->window);
        QCOMPARE(told.contains("よみかた"), turned);
        QCOMPARE(told.contains("its meaning"), turned);
        press({Qt::Key_Space});
    }
}

/// 人気 is both にんき and ひとけ.
void TestQuizPage::tellsWordsWrittenAlikeApart() {
    const std::string mine = " userId = (select id from accounts where email = 'a@b.c')",
                      first = "(select min(rowid) from words where" + mine + ")";
    server_.rows("delete from subscriptions");
    server_.rows("delete from words where rowid > 1 + " + first + " and" + mine);
    server_.rows("delete from studies");  // so that both are asked
    server_.rows("update words set term = '人気', reading = iif(rowid = " + first +
        ", 'にんき', 'ひとけ') where" + mine);
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-card-tap");
    QCOMPARE(state().total(), 2);
    const QString reading = state().current()->dueCard.word.reading;
    QCOMPARE(learner_->textOf("study-card-twin-reading"), reading);
    QVERIFY(ScreenReader().read(learner_->window).contains(reading));
}

void TestQuizPage::dropsLateVerdict() {
    comeTo("exampleQuizRatio = 0, writingQuizRatio = 100", "quiz-writing-card");
    QQuickItem *card = learner_->find("quiz-writing-card");
    QSignalSpy verdicts(card, SIGNAL(submitted(QString, bool)));
    learner_->press("writing-canvas");
    learner_->press("quiz-writing-submit");
    card->setProperty("term", "another word");
    QTest::qWait(300);
    QCOMPARE(verdicts.size(), 0);
    learner_->press("writing-canvas");
    learner_->press("quiz-writing-submit");
    QTRY_COMPARE(verdicts.size(), 1);
    QVERIFY(learner_->sees("quiz-writing-next"));
}

void TestQuizPage::answeredCardOutlivesLanguageChange_data() {
    QTest::addColumn<bool>("isCloze");
    QTest::newRow("word") << false;
    QTest::newRow("example") << true;
}

void TestQuizPage::answeredCardOutlivesLanguageChange() {
    QFETCH(bool, isCloze);
    server_.rows("update words set meaning = 'Its meaning: ' || term, meaningKo = '뜻: ' || term");
    if (isCloze) comeToClozeCard();
    else comeTo("exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-card-tap");
    if (isCloze) press({Qt::Key_1});
    else press({Qt::Key_Space, Qt::Key_1});
    const QString next = isCloze ? "quiz-example-next" : "quiz-word-confirm-next";
    QVERIFY(learner_->sees(next));
    const QuizCard before = *state().current();
    const QString following = state().cards[1].dueCard.word.term;
    QVERIFY(before.dueCard.word.meaning.startsWith("뜻"));
    learner_->app->texts.setLocale(AppLocale::en);
    QTRY_VERIFY(state().current()->dueCard.word.meaning.startsWith("Its"));
    QCOMPARE(state().current()->dueCard.word.term, before.dueCard.word.term);
    if (const auto &quiz = state().current()->quiz) {
        QVERIFY(quiz->example.meaning != before.quiz->example.meaning);
        for (const ExampleChoice &choice : quiz->choices) QVERIFY(choice.meaning.startsWith("Its"));
    }
    learner_->press(next);
    QTRY_COMPARE(state().sessionNumber, 2);
    QCOMPARE(state().current()->dueCard.word.term, following);  // rated cards don't return
    QVERIFY(state().current()->dueCard.word.meaning.startsWith("Its"));
    QCOMPARE(state().day.priorCards.size(), 1);
}

/// Otherwise the choice that stays would be the right one.
void TestQuizPage::openQuestionKeepsItsChoices() {
    server_.rows("update words set meaning = 'Its meaning: ' || term, meaningKo = '뜻: ' || term");
    comeToClozeCard();
    const auto shown = [&] {
        QStringList terms;
        for (const ExampleChoice &choice : state().current()->quiz->choices) terms += choice.term;
        return terms + QStringList{state().current()->quiz->example.sentence};
    };
    const QStringList before = shown();
    learner_->app->texts.setLocale(AppLocale::en);
    QTRY_VERIFY(state().current()->quiz->answer.meaning.startsWith("Its"));
    QCOMPARE(shown(), before);
    for (const ExampleChoice &choice : state().current()->quiz->choices)
        QVERIFY(choice.meaning.startsWith("Its"));
    const int number = state().sessionNumber;
    learner_->app->session->service<QuizSession>().restart();
    QTRY_VERIFY(state().sessionNumber > number);
    QCOMPARE(shown(), before);
}

/// A teacher stops sharing it during the quiz.
void TestQuizPage::saysThatWordbookIsGone() {
    server_.addAccount("teacher@b.c", "kotoba42");
    server_.rows(
        "delete from words where userId = (select id from accounts where email = 'a@b.c')");
    server_.rows("delete from subscriptions");
    server_.rows(
        "insert into wordbooks (id, userId, name, shared, createdAt, updatedAt) select 'lessons', "
        "id, 'Lessons', 1, now(), now() from accounts where email = 'teacher@b.c'");
    server_.rows(
        "insert into wordbookWords select newId(), 'lessons', w.id, now() from words w join "
        "accounts a on a.id = w.userId where email = 'teacher@b.c' limit 6");
    server_.rows(
        "insert into subscriptions select newId(), id, 'lessons', now() from accounts where email "
        "= 'a@b.c'");
    comeTo(
        "sessionSize = 6, exampleQuizRatio = 0, writingQuizRatio = 0, wordbookIds = "
        "'[\"lessons\"]'",
        "quiz-rate-easy");
    learner_->press("quiz-rate-easy");
    learner_->press("quiz-word-confirm-next");
    server_.rows("update wordbooks set shared = 0 where id = 'lessons'");
    quiz().pageShown();  // compares the cards with the server
    learner_->press("quiz-report-open-settings");
    QVERIFY(learner_->comesTo("/settings/quiz"));
}

/// The quiz would never ask a word of another wordbook.
void TestQuizPage::shortDayAddsToWordbookOfQuiz() {
    for (const char *studied : {"progress", "mastered"})
        server_.rows("delete from " + std::string(studied));
    server_.rows("delete from wordbooks");
    server_.rows(
        "insert into wordbooks (id, userId, name, createdAt, updatedAt) select name, id, name, "
        "now(), now() from accounts, (select 'lesson1' as name union select 'lesson2') where email "
        "= 'a@b.c'");
    server_.rows(
        "insert into wordbookWords select newId(), 'lesson2', w.id, now() from words w join "
        "accounts a on a.id = w.userId where email = 'a@b.c' limit 1");
    comeTo(
        "sessionSize = 6, exampleQuizRatio = 0, writingQuizRatio = 0, wordbookIds = "
        "'[\"theirs\",\"lesson2\"]'",
        "quiz-rate-easy");
    for (const char *key : {"quiz-rate-easy", "quiz-word-confirm-next", "quiz-report-add-words"})
        learner_->press(key);
    QVERIFY(learner_->sees("wordbook-picker-remove-lesson2"));
    QVERIFY(!learner_->find("wordbook-picker-remove-lesson1"));
    learner_->press("quelta-header-back");  // without a question
    QVERIFY(learner_->comesTo("/words"));
    // other words are asked from tomorrow on
    const auto asksForWords = [this](const char *wordbooks) {
        server_.rows("update settings set wordbookIds = :ids", {{"ids", wordbooks}});
        quiz().restart();
        learner_->app->router.go("/quiz");
        return !waitUntil([this] { return !quiz().isBeingReplaced(); }) ||
            learner_->find("quiz-report-add-words");
    };
    QVERIFY(!asksForWords("[]"));
    QVERIFY(!asksForWords("[\"lesson1\"]"));
    QVERIFY(!asksForWords("[\"theirs\"]"));
}

void TestQuizPage::comesBackToShortDayByKeyboard() {
    server_.rows(
        "delete from words where userId = (select id from accounts where email = 'a@b.c') and "
        "rowid not in (select rowid from words order by rowid desc limit 3)");
    server_.rows("delete from subscriptions");
    server_.rows("delete from progress");
    comeTo("sessionSize = 6, exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-easy");
    while (!state().isComplete()) {
        learner_->press("quiz-rate-easy");
        learner_->press("quiz-word-confirm-next");
    }
    QVERIFY(learner_->sees("quiz-report-add-words"));
    learner_->find("quiz-report-add-words")->forceActiveFocus(Qt::TabFocusReason);
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->comesTo("/words/create"));
    QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier);
    QVERIFY(learner_->comesTo("/words"));
    for (const char *tab : {"desktop-navigation-4", "desktop-navigation-3"}) {
        learner_->find(tab)->forceActiveFocus(Qt::TabFocusReason);
        learner_->pressKey(Qt::Key_Return);
        QTest::qWait(500);
    }
    QCOMPARE(learner_->location(), "/quiz");
    QVERIFY(
        learner_->find("quiz-report-add-words"));  // words that are added now still fill the day
    QTest::keyClick(&learner_->window, Qt::Key_Down);
    QTRY_VERIFY(learner_->window.activeFocusItem()->isVisible());
}

void TestQuizPage::shortDayOffersNewWords() {
    server_.rows("delete from words where rowid < (select max(rowid) from words)");
    learner_->app->router.go("/words/scan-text", "本を読む。");
    QVERIFY(learner_->sees("scan-add-button"));
    comeTo("sessionSize = 6, exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-rate-easy");
    for (const char *key : {"quiz-rate-easy", "quiz-word-confirm-next", "quiz-report-add-words"})
        learner_->press(key);
    QVERIFY(learner_->comesTo("/words/create"));
    learner_->press("quelta-header-back");
    QVERIFY(learner_->sees("scan-add-button"));
}

void TestQuizPage::beginnerIsLedToFirstWord() {
    server_.rows(
        "delete from words where userId = (select id from accounts where email = 'a@b.c')");
    server_.rows("delete from subscriptions");
    comeTo("sessionSize = 6, exampleQuizRatio = 0, writingQuizRatio = 0", "quiz-empty-add-words");
    learner_->press("quiz-empty-add-words");
    QVERIFY(learner_->comesTo("/words/create"));
    resultOf(learner_->app->session->service<WordRepository>().create(
        {.dictionaryEntryId = "e", .meaning = "to eat", .reading = "たべる", .term = "食べる"}));
    learner_->app->router.go("/quiz");
    QVERIFY(learner_->sees("quiz-rate-easy"));
}

QTEST_MAIN(TestQuizPage)
#include "test_quiz_page.moc"
