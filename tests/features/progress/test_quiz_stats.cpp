#include "assistive_technology.h"
#include "data/local/pending_review_store.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/word_repository.h"
#include "domain/quiz/build_review.h"
#include "domain/study/study_day.h"
#include "features/progress/quiz_stats.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"
#include "ui/shell/quiz_due_count.h"
#include <QSignalSpy>

class TestQuizStats : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void aggregatesDays_data();
    void aggregatesDays();
    void roundsAxisLines_data();
    void roundsAxisLines();
    void showsTotals();
    void showsDayDetails();
    void updatesAfterFirstQuiz();
    void followsOtherDevices_data();
    void followsOtherDevices();
    void followsNewDay();
    void countsDaysOffline();
};

/// Statistics of a day with these numbers of ratings again, hard, good and easy.
static DailyStatsResponse dayOf(const char *date, std::array<int, 4> ratings) {
    return {.againCount = ratings[0],
        .easyCount = ratings[3],
        .goodCount = ratings[2],
        .hardCount = ratings[1],
        .reviewCount = ratings[0] + ratings[1] + ratings[2] + ratings[3],
        .statDate = *DateTime::fromText(date)};
}

void TestQuizStats::aggregatesDays_data() {
    QTest::addColumn<QList<DailyStatsResponse>>("days");
    QTest::addColumn<QString>("dates");
    QTest::addColumn<QList<int>>("scores");
    QTest::addColumn<int>("recentAccuracy");
    QTest::newRow("none") << QList<DailyStatsResponse>() << "" << QList<int>() << 0;
    QTest::newRow("in any order, and one with practice only")
        << QList{dayOf("2026-03-07", {1, 0, 0, 0}), dayOf("2025-12-31", {0, 0, 1, 0}),
               dayOf("2026-03-06", {0, 0, 0, 0})}
        << "12/31 3/7" << QList{50, 0} << 25;
    const auto good = dayOf("2026-03-09", {0, 0, 1, 0}), again = dayOf("2026-03-01", {1, 0, 0, 0});
    QTest::newRow("the latest seven count")
        << QList{good, good, good, good, good, good, good, again, again}
        << "3/1 3/1 3/9 3/9 3/9 3/9 3/9 3/9 3/9" << QList{0, 0, 50, 50, 50, 50, 50, 50, 50} << 50;
}

void TestQuizStats::aggregatesDays() {
    QFETCH(QList<DailyStatsResponse>, days);
    QuizStatsData data;
    data.setDays(days);
    QStringList dates;
    QList<int> scores;
    for (const StatsDay &day : data.days) dates += day.date, scores += day.score;
    QTEST(dates.join(' '), "dates");
    QTEST(scores, "scores");
    QTEST(data.recentAccuracy, "recentAccuracy");
}

void TestQuizStats::roundsAxisLines_data() {
    QTest::addColumn<int>("most");
    QTest::addColumn<int>("step");
    for (const auto &[most, step] :
        {std::pair(1, 1), {4, 1}, {5, 2}, {9, 5}, {80, 20}, {81, 25}, {101, 50}, {1000, 250}})
        QTest::addRow("%d", most) << most << step;
}

void TestQuizStats::roundsAxisLines() {
    QFETCH(int, most);
    QuizStatsData data;
    data.setDays({dayOf("2026-03-07", {most, 0, 0, 0})});
    QTEST(data.activityStep, "step");
    QCOMPARE(data.activity, (QList<qreal>{0, most / 4. / data.activityStep}));
}

void TestQuizStats::showsTotals() {
    DevServer server;
    Learner learner(server, Demo);
    learner.app->texts.setLocale(AppLocale::en);
    learner.app->router.go("/settings");
    learner.press("settings-quiz-stats");
    const int total = server.rows("select count(*) as n from reviews")[0]["n"];
    QVERIFY(learner.reads("quiz-stats-total-reviewed", QString::number(total)));
    QVERIFY(learner.textOf("quiz-stats-streak").endsWith(" days"));
    const QuizStatsData &data = learner.app->session->service<QuizStats>().state();
    QVERIFY(data.days.size() > 20 && data.reviewCards > 0 && data.newCards > 0);
    QCOMPARE(learner.textOf("quiz-stats-cards").toInt(), data.learningCards + data.reviewCards);
}

void TestQuizStats::showsDayDetails() {
    DevServer server;
    Learner learner(server, Demo);
    learner.app->texts.setLocale(AppLocale::en);
    learner.app->router.go("/settings/quiz-stats");
    QVERIFY(learner.sees("quiz-stats-activity"));
    const auto &days = learner.app->session->service<QuizStats>().state().days;
    const auto told = [](const StatsDay &day) {
        return QString("%1\nNew %2\nReview %3")
            .arg(day.date)
            .arg(day.newCount)
            .arg(day.reviewCount);
    };

    learner.window.grabWindow();
    const QQuickItem &chart = *learner.find("quiz-stats-activity");
    QTest::mouseMove(&learner.window, chart.mapToScene({chart.width() - 5, 80}).toPoint());
    QTRY_COMPARE(learner.textOf("stats-tip"), told(days.last()));
    QTest::mouseMove(&learner.window, {5, 5});
    QTRY_VERIFY(!learner.find("stats-tip"));

    learner.find("quiz-stats-activity")->forceActiveFocus(Qt::TabFocusReason);
    const ScreenReader reader;
    for (int i = 0; i < 3; ++i) learner.pressKey(Qt::Key_Left);
    QCOMPARE(learner.textOf("stats-tip"), told(days[days.size() - 3]));
    QTRY_COMPARE(reader.announced.value(reader.announced.size() - 1), learner.textOf("stats-tip"));
}

void TestQuizStats::updatesAfterFirstQuiz() {
    DevServer server;
    server.addAccount("a@b.c", "kotoba42", 0);
    server.rows("update settings set sessionSize = 1, exampleQuizRatio = 0, writingQuizRatio = 0");
    Learner learner(server);
    QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
    learner.app->router.go("/settings/quiz-stats");
    QVERIFY(learner.reads("quiz-stats-accuracy", "–"));
    QVERIFY(!learner.find("quiz-stats-activity"));
    learner.app->router.go("/settings/quiz-history");
    QVERIFY(learner.sees("quiz-history-empty"));

    learner.app->router.go("/quiz");
    learner.press("quiz-rate-good");
    learner.press("quiz-word-confirm-next");
    QVERIFY(learner.sees("quiz-report-feedback"));
    learner.app->router.go("/settings/quiz-history");
    QVERIFY(learner.sees("quiz-history-day-0"));
    learner.app->router.go("/settings/quiz-stats");
    QVERIFY(learner.reads("quiz-stats-accuracy", "50%"));
    QCOMPARE(learner.textOf("quiz-stats-total-reviewed"), "1");
}

void TestQuizStats::followsOtherDevices_data() {
    QTest::addColumn<QString>("page");
    QTest::addColumn<QString>("figure");
    QTest::addColumn<QString>("shown");
    QTest::addColumn<bool>("isClosed");
    for (const bool isClosed : {false, true}) {
        const char *const when = isClosed ? "opened again" : "open";
        QTest::addRow("statistics, %s", when)
            << "/settings/quiz-stats" << "quiz-stats-total-reviewed" << "0" << isClosed;
        QTest::addRow("achievements, %s", when)
            << "/settings/achievements" << "achievements-hero-count" << "0 / 22" << isClosed;
        QTest::addRow("history, %s", when)
            << "/settings/quiz-history" << "quiz-history-day-0" << "" << isClosed;
    }
}

/// The progress is deleted elsewhere, while the page is open or closed.
void TestQuizStats::followsOtherDevices() {
    QFETCH(const QString, page);
    QFETCH(const QString, figure);
    QFETCH(const QString, shown);
    QFETCH(const bool, isClosed);
    DevServer server;
    Learner learner(server, Demo);
    learner.app->router.go(page);
    QVERIFY(learner.sees(figure));
    QVERIFY(learner.textOf(figure) != shown);
    if (isClosed) {
        learner.app->router.go("/settings");
        QTRY_VERIFY(!learner.find(figure));
        QTest::qWait(200);  // a page that loads while it closes has old figures the next time
    }
    for (const std::string table : {"reviews", "mastered", "achievements"})
        server.rows("delete from " + table);
    if (isClosed) learner.app->router.go(page);
    else emit qGuiApp->applicationStateChanged(Qt::ApplicationActive);
    QTRY_COMPARE(learner.textOf(figure), shown);
}

/// It began while the computer was asleep.
void TestQuizStats::followsNewDay() {
    DevServer server;
    Learner learner(server, Demo);
    learner.app->router.go("/settings/quiz-stats");
    QVERIFY(learner.sees("quiz-stats-total-reviewed"));
    auto &due = learner.app->session->service<QuizDueCount>();
    QSignalSpy began(&due, &QuizDueCount::dayBegan);
    server.forward(std::chrono::hours(24));
    emit qGuiApp->applicationStateChanged(Qt::ApplicationActive);
    QTRY_COMPARE(began.count(), 1);
}

/// The learner has studied yesterday and today without a connection.
void TestQuizStats::countsDaysOffline() {
    DevServer server;
    server.addAccount("a@b.c", "kotoba42", 0);
    server.rows("update settings set notificationHour = 9, notificationMinute = 0");
    Learner learner(server);
    QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
    Session &session = *learner.app->session;
    const auto word =
        resultOf(session.service<WordRepository>().list(WordListScope::All, WordSort::Newest, 1, 0))
            .words[0];
    server.injectFault({.path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    for (const int ago : {1, 0}) {
        const Moment at = momentNow() - std::chrono::days(ago);
        auto review = buildReview({.word = word}, "word", at, Rating::Good);
        review.reviewId = "r" + QString::number(ago);
        review.studyDate = studyDayOf(at, std::chrono::hours(9));
        const auto sent = session.service<PendingReviewStore>().sendReview(review,
            [&](const auto &each) { return session.service<QuizRepository>().review(each); });
        QVERIFY_THROWS_EXCEPTION(std::exception, resultOf(sent));
    }
    server.clearFaults();
    server.injectFault({.path = "/v1/study/review", .delay = std::chrono::milliseconds(300)});
    learner.app->router.go("/settings/quiz-stats");
    QVERIFY(learner.sees("quiz-stats-total-reviewed"));
    QCOMPARE(learner.textOf("quiz-stats-total-reviewed"), "2");
}

QTEST_MAIN(TestQuizStats)
#include "test_quiz_stats.moc"
