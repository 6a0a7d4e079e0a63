#include "domain/study/study_progress.h"
#include <QtTest>
#include <fstream>

using namespace std::chrono_literals;
using std::chrono::days;

static const Moment start = std::chrono::sys_days(std::chrono::year(2026) / 1 / 1) + 9h;

class TestStudyProgress : public QObject {
    Q_OBJECT
private slots:
    void matchesReferenceScheduler();
    void schedules_data();
    void schedules();
    void toleratesInvalidProgress();
};

static Moment moment(const std::string &text) { return DateTime::fromText(text)->moment(); }

static bool near(double value, double expected) { return std::abs(value - expected) <= 1e-9; }

void TestStudyProgress::matchesReferenceScheduler() {
    std::ifstream file(QFINDTESTDATA("domain/study/reviewed_words.json").toStdString());
    const auto reference = nlohmann::json::parse(file);
    int reviews = 0;
    for (const auto &word : reference["words"]) {
        // stored values of new words are ignored
        StudyProgress progress{.stability = 12, .difficulty = 3};
        for (const auto &review : word) {
            const auto what = QByteArray::fromStdString(review.dump());
            progress =
                reviewCard(progress, Rating(review["rating"].get<int>()), moment(review["at"]));
            QVERIFY2(int(progress.cardState) == review["state"], what);
            QVERIFY2(progress.learningSteps ==
                    (review["step"].is_null() ? 0 : review["step"].get<int>()),
                what);
            QVERIFY2(near(progress.stability, review["stability"]) &&
                    near(progress.difficulty, review["difficulty"]),
                what);
            QVERIFY2(progress.nextReview == moment(review["due"]), what);
            ++reviews;
        }
    }
    QCOMPARE(reviews, 104);
}

void TestStudyProgress::schedules_data() {
    QTest::addColumn<int>("state");
    QTest::addColumn<int>("step");
    QTest::addColumn<int>("hoursSince");  // -1 if never rated
    QTest::addColumn<int>("rating");
    QTest::addColumn<int>("stateAfter");
    QTest::addColumn<int>("elapsedDays");
    QTest::addColumn<int>("lapses");
    QTest::addColumn<int>("minutes");  // until the next review; -1 for days
    const auto row = [](const char *name, CardState state, int step, int hoursSince,
                         Rating rating,  //
                         CardState after, int elapsedDays, int lapses, int minutes) {
        QTest::newRow(name) << int(state) << step << hoursSince << int(rating) << int(after)
                            << elapsedDays << lapses << minutes;
    };
    using enum CardState;
    using enum Rating;
    row("new", New, 0, -1, Again, Learning, 0, 4, 1);
    row("new, on a later step", New, 1, -1, Good, Review, 0, 4, -1);
    row("new, but rated before", New, 0, 47, Hard, Learning, 1, 4, 5);
    row("forgotten in review", Review, 0, 47, Again, Relearning, 1, 5, 10);
    row("forgotten while learning", Learning, 1, 1, Again, Learning, 0, 4, 1);
    row("forgotten while learning again", Relearning, 0, 1, Again, Relearning, 0, 4, 10);
    row("hard on the only step", Relearning, 0, 1, Hard, Relearning, 0, 4, 15);
    row("hard on the last step", Learning, 1, 1, Hard, Learning, 0, 4, 10);
    row("past the last step", Learning, 7, 1, Hard, Review, 0, 4, -1);
    row("past the last step, forgotten", Learning, 7, 1, Again, Learning, 0, 4, 1);
    row("rated by a clock that was ahead", Review, 0, -72, Good, Review, 0, 4, -1);
    // NOLINTNEXTLINE(clang-analyzer-optin.core.EnumCastOutOfRange): that's the point
    row("in a state unknown here", CardState(9), 0, 24, Good, Learning, 1, 4, 10);
}

void TestStudyProgress::schedules() {
    QFETCH(int, state);
    QFETCH(int, step);
    QFETCH(int, hoursSince);
    QFETCH(int, rating);
    QFETCH(int, minutes);
    StudyProgress before{
        .reviewCount = 6, .stability = 20, .difficulty = 5, .learningSteps = step, .lapses = 4};
    before.cardState = CardState(state);
    if (hoursSince != -1) before.lastReviewedAt = start - std::chrono::hours(hoursSince);

    const StudyProgress after = reviewCard(before, Rating(rating), start);
    QTEST(int(after.cardState), "stateAfter");
    QTEST(int(after.elapsedDays), "elapsedDays");
    QTEST(int(after.lapses), "lapses");
    QCOMPARE(after.reviewCount, 6);
    QVERIFY(after.lastReviewedAt == start);
    if (minutes < 0) {
        QVERIFY(after.scheduledDays >= 1);
        QVERIFY(after.nextReview == start + days(after.scheduledDays));
    } else {
        QCOMPARE(after.scheduledDays, 0);
        QCOMPARE(
            std::chrono::floor<std::chrono::minutes>(after.nextReview - start).count(), minutes);
    }
    QCOMPARE(after.intervalDays, double(after.scheduledDays));
}

void TestStudyProgress::toleratesInvalidProgress() {
    const StudyProgress empty{.cardState = CardState::Review};
    const StudyProgress huge{.stability = 1e300, .difficulty = 99, .cardState = CardState::Review};
    const StudyProgress negative{
        .stability = -3, .difficulty = -3, .learningSteps = -1, .cardState = CardState::Learning};
    for (const StudyProgress &odd : {empty, huge, negative})
        for (const Rating rating : {Rating::Again, Rating::Hard, Rating::Good, Rating::Easy})
            for (const auto last : {std::optional<Moment>(), std::optional(start - days(100))}) {
                StudyProgress before = odd;
                before.lastReviewedAt = last;
                const StudyProgress after = reviewCard(before, rating, start);
                QVERIFY(std::isfinite(after.stability) && after.stability > 0);
                QVERIFY(after.difficulty >= 1 && after.difficulty <= 10);
                QVERIFY(after.scheduledDays <= 36500 && after.nextReview > start);
            }
}

QTEST_GUILESS_MAIN(TestStudyProgress)
#include "test_study_progress.moc"
