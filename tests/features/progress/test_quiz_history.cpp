#include "assistive_technology.h"
#include "data/repositories/word_repository.h"
#include "features/progress/quiz_history_practice.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

using dev::Json;

/// Replay of a day with three cards: a word rated "again", and a cloze and a handwriting card rated
/// "hard".
class TestQuizHistory : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void cleanupTestCase() { learner_.reset(); }
    void saysWhereListEnds();
    void replaysDayWithoutRecording();
    void arrowStaysInPlace();
    void backKeyReturnsFromCard();
    void explainsMissingCards();
    void aDeletedWordTakesItsCardAlong();
    void practicesMissedCardsInOriginalForm_data();
    void practicesMissedCardsInOriginalForm();

private:
    bool reads(const QString &key, const QString &text) { return learner_->reads(key, text); }
    QStringList writes() const;

    DevServer server_;
    std::unique_ptr<Learner> learner_;
    QString day_;
};

void TestQuizHistory::initTestCase() {
    server_.rows("update words set reading = 'よみかた', meaning = 'its meaning'");
    server_.addAccount("a@b.c", "kotoba42");
    server_.rows(
        "delete from reviews where rowid not in (select number from history r join words w on "
        "w.userId = r.userId and w.termId = r.termId join examples using (dictionaryEntryId) "
        "where studyDate = (select max(studyDate) from reviews) group by number limit 3)");
    const auto make = [this](int place, const char *type, int quality, const Json &snapshot) {
        server_.rows(
            "update reviews set cardType = :type, quality = :quality, snapshot = :snapshot, isNew "
            "= 0, mastered = 0 where rowid = (select rowid from reviews order by rowid limit 1 "
            "offset :place)",
            {{"place", place}, {"type", type}, {"quality", quality},
                {"snapshot", snapshot.is_null() ? snapshot : Json(snapshot.dump())}});
    };
    make(0, "word", 1, nullptr);
    make(1, "example", 2,
        {{"example",
            {{"answer", "猫"}, {"choices", {"犬", "猫"}}, {"maskTarget", "猫"}, {"picked", "犬"},
                {"sentence", "猫が好きです。"}}}});
    make(2, "writing", 2,
        {{"writing", {{"answer", "山"}, {"correct", false}, {"recognized", "川"}}}});
    day_ = QString::fromStdString(
        server_.rows("select studyDate from reviews limit 1")[0]["studyDate"]);
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestQuizHistory::init() {
    failOnWarnings();
    server_.clearFaults();
    learner_->app->router.go("/settings");
}

/// All requests that change data. Examples are also requested by POST.
QStringList TestQuizHistory::writes() const {
    QStringList sent;
    for (const dev::Request &each : server_.requests())
        if (each.method != "GET" && each.path != "/v1/dictionary-entries/examples/batch")
            sent += QString::fromStdString(each.method + " " + each.path);
    return sent;
}

/// Whoever has studied for a year sees that older days aren't lost.
void TestQuizHistory::saysWhereListEnds() {
    learner_->app->router.go("/settings/quiz-history");
    QVERIFY(learner_->sees("quiz-history-day-0"));
    QVERIFY(!learner_->find("quiz-history-end"));

    DevServer server;
    Learner learner(server, Demo);
    learner.app->router.go("/settings/quiz-history");
    QVERIFY(learner.sees("quiz-history-day-0"));
    learner.pressKey(Qt::Key_Tab);
    learner.pressKey(Qt::Key_End);
    QVERIFY(learner.sees("quiz-history-end"));
}

void TestQuizHistory::replaysDayWithoutRecording() {
    const QStringList before = writes();
    learner_->press("settings-quiz-history");
    learner_->press("quiz-history-day-0");
    QVERIFY(learner_->comesTo("/settings/quiz-history/" + day_));

    QVERIFY(reads("quiz-history-count", "1 / 3"));
    QCOMPARE(learner_->textOf("quiz-history-rating"), "Again");
    QVERIFY(learner_->find("quiz-history-type-word") &&
        !learner_->find("word-prev-button")->isEnabled());
    QVERIFY(learner_->sees("quiz-history-examples"));
    learner_->press("word-detail-eye-toggle");
    learner_->press("word-next-button");
    QVERIFY(reads("quiz-history-count", "2 / 3"));
    QVERIFY(
        learner_->find("quiz-history-example-replay") && !learner_->find("quiz-history-examples"));
    QVERIFY(!ScreenReader().read(learner_->window).contains("よみかた"));  // hidden
    learner_->press("word-detail-eye-toggle");
    QVERIFY(ScreenReader().read(learner_->window).contains("よみかた"));
    learner_->press("word-next-button");
    QVERIFY(learner_->find("quiz-history-writing-replay") &&
        !learner_->find("quiz-history-example-replay"));
    {
        const ScreenReader reader;
        learner_->press("word-next-button");
        QVERIFY(reads("quiz-history-practice-start", "(3)"));
        QTRY_VERIFY(reader.announced.join("").contains("Response score"));
    }

    learner_->press("quiz-history-practice-start");
    learner_->press("quiz-history-practice-reveal");
    learner_->press("quiz-history-practice-card");  // hides the answer again
    learner_->pressTwice("quiz-history-practice-reveal");
    QVERIFY(learner_->find("quiz-history-practice-next")->isEnabled());  // the same card
    learner_->press("quiz-history-practice-next");
    QVERIFY(learner_->sees("quiz-history-practice-choice-0") &&
        !learner_->find("quiz-history-practice-next")->isEnabled());
    QVERIFY(ScreenReader().read(learner_->window).contains("its meaning"));  // tells which is right
    learner_->pressKey(Qt::Key_1);
    QVERIFY(learner_->reads("quiz-history-practice-choice-detail-1", "よみかた"));
    learner_->pressTwice("quiz-history-practice-next");
    QVERIFY(learner_->sees("quiz-writing-dont-know"));
    {
        const ScreenReader reader;  // nobody can write by hand with one
        QVERIFY(learner_->sees("quiz-history-practice-reveal"));
    }
    learner_->press("quiz-writing-dont-know");
    QVERIFY(!learner_->find("quiz-writing-exam-practice"));  // it would count in the statistics
    learner_->press("quiz-history-practice-next");
    QTRY_VERIFY(learner_->window.activeFocusItem()->objectName() == "quiz-history-practice-close");
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->sees("quiz-history-practice-start"));
    QCOMPARE(writes(), before);
}

/// Whoever looks for a card clicks again and again.
void TestQuizHistory::arrowStaysInPlace() {
    const auto place = [this] {
        learner_->app->router.go("/settings");
        learner_->app->router.push("/settings/quiz-history/" + day_);
        return learner_->press("word-next-button");
    };
    const QPoint before = place();
    server_.rows("update words set notes = 'A note'");
    QCOMPARE(place(), before);
    server_.rows("update words set notes = null");
}

void TestQuizHistory::backKeyReturnsFromCard() {
    learner_->app->router.push("/settings/quiz-history/" + day_);
    learner_->press("word-next-button");
    QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier);
    QCOMPARE(learner_->location(), "/settings");
}

void TestQuizHistory::explainsMissingCards() {
    const auto open = [&](const QString &date) {
        learner_->app->router.go("/settings/quiz-history/" + date);
    };
    open("2020-01-01");
    QVERIFY(learner_->sees("quiz-history-nothing") && !learner_->find("quiz-history-go-to-report"));
    open("yesterday");
    QVERIFY(learner_->sees("async-view-error-detail-toggle"));
    QVERIFY(server_.requests("GET", "/v1/study/history/yesterday").empty());

    server_.injectFault({.path = "/v1/dictionary-entries/examples/batch", .status = 400});
    open(day_);
    QVERIFY(learner_->sees("quiz-history-examples-failed"));
    learner_->press("quiz-history-go-to-report");
    QVERIFY(learner_->sees("quiz-report-reviewed"));
}

void TestQuizHistory::aDeletedWordTakesItsCardAlong() {
    const auto told = [&](const char *cards) {
        return waitUntil([&] {
            const QQuickItem *day = learner_->find("quiz-history-day-0");
            return day && day->property("text").toString().contains(cards);
        });
    };
    learner_->press("settings-quiz-history");
    QVERIFY(told("3 cards"));
    const auto word =
        server_.rows("select w.id from history join words w using (userId, termId) limit 1")[0];
    resultOf(learner_->app->session->service<WordRepository>().remove(
        QString::fromStdString(word["id"])));
    QVERIFY(told("2 cards"));
    learner_->press("quiz-history-day-0");
    QVERIFY(reads("quiz-history-count", "1 / 2"));
}

void TestQuizHistory::practicesMissedCardsInOriginalForm_data() {
    QTest::addColumn<ReviewSnapshot>("snapshot");
    QTest::addColumn<PracticeQuestion::Kind>("question");
    const ExampleSnapshot asked{
        .answer = "猫", .choices = {"犬", "猫"}, .maskTarget = "猫", .sentence = "猫が好きです。"};
    const auto but = [&](auto change) {
        ExampleSnapshot other = asked;
        change(other);
        return ReviewSnapshot{other, WritingSnapshot{.answer = "猫"}};
    };
    QTest::newRow("nothing was kept") << ReviewSnapshot() << PracticeQuestion::Flashcard;
    QTest::newRow("a sentence") << but([](auto &) {}) << PracticeQuestion::Example;
    QTest::newRow("without its gap")
        << but([](auto &it) { it.sentence = "犬が好きです。"; }) << PracticeQuestion::Writing;
    QTest::newRow("with an empty gap")
        << but([](auto &it) { it.maskTarget = ""; }) << PracticeQuestion::Writing;
    QTest::newRow("without the right choice")
        << but([](auto &it) { it.choices = QStringList("犬"); }) << PracticeQuestion::Writing;
    QTest::newRow("a word to write that is empty")
        << ReviewSnapshot{{}, WritingSnapshot()} << PracticeQuestion::Flashcard;
}

void TestQuizHistory::practicesMissedCardsInOriginalForm() {
    QFETCH(ReviewSnapshot, snapshot);
    QTEST(practiceQuestion({.snapshot = snapshot}, false), "question");
}

QTEST_MAIN(TestQuizHistory)
#include "test_quiz_history.moc"
