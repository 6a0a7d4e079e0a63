#include "data/api/study_cards.h"
#include "domain/quiz/accuracy.h"
#include "domain/quiz/card_mix.h"
#include "domain/quiz/daily_budget.h"
#include "domain/quiz/day_start.h"
#include "domain/quiz/word_choice.h"
#include "domain/study/study_day.h"
#include <QtTest>

using namespace std::chrono_literals;
using std::chrono::days;

class TestDailyQuiz : public QObject {
    Q_OBJECT
private slots:
    void respectsBudget();
    void reservesNewWords_data();
    void reservesNewWords();
    void putsNewWordsAfterDueOnes_data();
    void putsNewWordsAfterDueOnes();
    void prioritizesOverdueWords();
    void selectsEachWordOnce();
    void allocatesCardKinds_data();
    void allocatesCardKinds();
    void breaksTiesRandomly();
    void scoresRatings_data();
    void scoresRatings();
    void startsDayInMorningEverywhere();
    void tellsStartOfNextDay();
};

void TestDailyQuiz::respectsBudget() {
    QCOMPARE(computeSessionBudget(30, 12, 5), 13);
    QCOMPARE(computeSessionBudget(30, 12, 20), 0);
}

void TestDailyQuiz::reservesNewWords_data() {
    QTest::addColumn<int>("limit");
    QTest::addColumn<bool>("manual");
    QTest::addColumn<int>("ratio");
    QTest::addColumn<int>("due");
    QTest::addColumn<int>("reserved");
    QTest::newRow("a fifth") << 20 << true << 20 << 5 << 4;
    QTest::newRow("rounded down") << 19 << true << 20 << 5 << 3;
    QTest::newRow("at least one") << 20 << true << 0 << 5 << 1;
    QTest::newRow("never all") << 20 << true << 100 << 5 << 19;
    QTest::newRow("one card") << 1 << true << 100 << 5 << 0;
    QTest::newRow("nothing left today") << 0 << true << 50 << 0 << 0;
    QTest::newRow("automatic with room") << 20 << false << 20 << 19 << 0;
    QTest::newRow("automatic without room") << 20 << false << 20 << 20 << 4;
}

void TestDailyQuiz::reservesNewWords() {
    QFETCH(int, limit);
    QFETCH(bool, manual);
    QFETCH(int, ratio);
    QFETCH(int, due);
    QTEST(reserveNewSlots(limit, manual, ratio, due), "reserved");
}

static DueCard dueAt(Moment time) { return {.progress = {.nextReview = time}}; }

void TestDailyQuiz::putsNewWordsAfterDueOnes_data() {
    QTest::addColumn<int>("due");
    QTest::addColumn<int>("fresh");
    QTest::addColumn<int>("reserved");
    QTest::addColumn<QList<int>>("asked");  // due, new
    QTest::newRow("new ones fill the day") << 15 << 30 << 0 << QList{15, 5};
    QTest::newRow("some places are theirs") << 15 << 30 << 6 << QList{14, 6};
    QTest::newRow("too few new ones") << 30 << 2 << 6 << QList{18, 2};
    QTest::newRow("too few of both") << 3 << 2 << 0 << QList{3, 2};
    QTest::newRow("nothing") << 0 << 0 << 6 << QList{0, 0};
}

void TestDailyQuiz::putsNewWordsAfterDueOnes() {
    QFETCH(int, due);
    QFETCH(int, fresh);
    QFETCH(int, reserved);
    const auto asked = mixCards(QList<char>(due, 'd'), QList<char>(fresh, 'n'), 20, reserved);
    QVERIFY(std::ranges::is_sorted(asked));
    QTEST((QList{int(asked.count('d')), int(asked.count('n'))}), "asked");
}

void TestDailyQuiz::prioritizesOverdueWords() {
    const Moment now = std::chrono::sys_days(std::chrono::year(2026) / 7 / 1);
    const std::pair<std::chrono::milliseconds, double> factors[] = {{-1ms, 0.8}, {0ms, 1.0},
        {days(3), 1.0}, {days(3) + 1ms, 1.2}, {days(7), 1.2}, {days(7) + 1ms, 1.5}};
    for (const auto &[overdue, factor] : factors)
        QCOMPARE(overdueFactor(now - overdue, now), factor);

    // Overdue by more than a week: selected before a card that isn't due, regardless of the random
    // factor.
    QRandomGenerator random(1);
    const DueCard early = dueAt(now + days(1)), late = dueAt(now - days(8));
    for (int i = 0; i < 100; ++i)
        QCOMPARE(selectDueWords(QList{early, late, early}, 1, now, random), QList{late});
}

void TestDailyQuiz::selectsEachWordOnce() {
    const Moment now;
    QRandomGenerator random(1);
    QList<DueCard> words;
    for (int i = 0; i < 5; ++i) words += dueAt(now - days(i));
    QSet<QByteArray> orders;
    for (int i = 0; i < 100; ++i) {
        const auto all = selectDueWords(words, 9, now, random),
                   some = selectPracticeWords(words, 3, random);
        QCOMPARE(all.size(), 5);
        QCOMPARE(some.size(), 3);
        QByteArray order;
        for (const DueCard &word : all) order += char('0' + words.indexOf(word));
        for (const DueCard &word : some) QCOMPARE(some.count(word), 1);
        orders += order;
        std::ranges::sort(order);
        QCOMPARE(order, "01234");
    }
    QVERIFY(orders.size() > 30);
    QVERIFY(selectDueWords(words, -1, now, random).isEmpty());
    QVERIFY(selectPracticeWords(QList<DueCard>(), 3, random).isEmpty());
}

void TestDailyQuiz::allocatesCardKinds_data() {
    QTest::addColumn<int>("count");
    QTest::addColumn<int>("example");
    QTest::addColumn<int>("writing");
    QTest::addColumn<QList<int>>("kinds");  // word, cloze, handwriting
    QTest::newRow("even parts") << 20 << 30 << 15 << QList{11, 6, 3};
    QTest::newRow("largest rest") << 7 << 30 << 15 << QList{4, 2, 1};
    QTest::newRow("words only") << 5 << 0 << 0 << QList{5, 0, 0};
    QTest::newRow("more than all") << 12 << 70 << 50 << QList{0, 7, 5};
    QTest::newRow("beyond 100 %") << 4 << 300 << -20 << QList{0, 4, 0};
    QTest::newRow("no cards") << 0 << 30 << 15 << QList{0, 0, 0};
    QTest::newRow("less than none") << -3 << 30 << 15 << QList{0, 0, 0};
}

void TestDailyQuiz::allocatesCardKinds() {
    QFETCH(int, count);
    QFETCH(int, example);
    QFETCH(int, writing);
    const auto mix = previewCardMix(count, {example, writing});
    QTEST((QList{mix[QuizCardKind::Word], mix[QuizCardKind::Example], mix[QuizCardKind::Writing]}),
        "kinds");
    QVERIFY(!mix.values().contains(0));
}

void TestDailyQuiz::breaksTiesRandomly() {
    QRandomGenerator random(1);
    QSet<qsizetype> words;
    for (int i = 0; i < 50; ++i) {
        const auto kinds = allocateCardKinds(10, {30, 15}, random);
        QCOMPARE(kinds.size(), 10);
        QCOMPARE(kinds.count(QuizCardKind::Example), 3);
        words += kinds.count(QuizCardKind::Word);
    }
    QCOMPARE(words, QSet<qsizetype>({5, 6}));
}

void TestDailyQuiz::scoresRatings_data() {
    QTest::addColumn<QList<int>>("counts");  // again, hard, good, easy, mastered
    QTest::addColumn<int>("score");
    QTest::newRow("nothing rated") << QList{0, 0, 0, 0, 0} << 100;
    QTest::newRow("again, easy") << QList{1, 0, 0, 1, 0} << 40;
    QTest::newRow("hard, twice good") << QList{0, 1, 2, 0, 0} << 40;
    QTest::newRow("good, easy") << QList{0, 0, 1, 1, 0} << 65;
    QTest::newRow("half rounds up") << QList{0, 0, 3, 0, 1} << 63;
    QTest::newRow("mastered") << QList{0, 0, 0, 0, 2} << 100;
}

void TestDailyQuiz::scoresRatings() {
    QFETCH(QList<int>, counts);
    QTEST(
        computeWeightedAccuracy({counts[0], counts[1], counts[2], counts[3], counts[4]}), "score");
}

/// By 9 o'clock everybody is on the study day of their own date, and nobody before 3.
void TestDailyQuiz::startsDayInMorningEverywhere() {
    for (const double hours : {-11.0, -8.0, -5.0, 0.0, 5.5, 9.0, 14.0}) {
        const std::chrono::minutes offset(int(60 * hours));
        const auto dayAt = [&](std::chrono::minutes clock) {
            const auto midnight = std::chrono::sys_days(std::chrono::year(2026) / 7 / 10) - offset;
            return studyDayOf(midnight + clock, usualDayStart(offset));
        };
        QCOMPARE(dayAt(9h), "2026-07-10");
        QCOMPARE(dayAt((offset < -5h ? 3h : 9h) - 1min), "2026-07-09");
    }
}

/// Today began before the clocks were changed.
void TestDailyQuiz::tellsStartOfNextDay() {
    qputenv("TZ", "Europe/Berlin");
    tzset();
    const QuizSettingsResponse settings{.notificationHour = 9};
    for (const auto &[now, start] : {std::pair("2026-03-28T12:00:00Z", "01:00"),
             {"2026-03-29T12:00:00Z", "02:00"}, {"2026-10-25T12:00:00Z", "01:00"}}) {
        syncClock(DateTime::fromText(now)->moment());
        QCOMPARE(localDayStart(settings), start);
    }
}

QTEST_GUILESS_MAIN(TestDailyQuiz)
#include "test_daily_quiz.moc"
