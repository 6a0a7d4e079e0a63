#include "learner.h"
#include "studied_words.h"

class TestAchievementList : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init() { failOnWarnings(); }
    void showsUnlockedAndProgress();
    void cleanupTestCase() { learner_.reset(); }

private:
    /// Opens the page with these achievements.
    void open(const std::string &unlocked);
    QString line(const char *id) const {
        return learner_->textOf(QString("achievement-line-") + id);
    }
    /// From 0 to 1, or -1 if there is no progress bar.
    double progress(const char *id) const {
        const QQuickItem *bar = learner_->find(QString("achievement-progress-") + id);
        return bar ? bar->property("value").toDouble() : -1;
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestAchievementList::initTestCase() {
    qputenv("TZ", "Asia/Seoul");
    server_.addAccount("a@b.c", "kotoba42");
    server_.rows("delete from mastered");
    studyAllWords(server_);
    server_.rows(
        "insert into mastered select userId, termId, now() from words where userId = "
        "(select id from accounts where email = 'a@b.c') limit 73");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestAchievementList::open(const std::string &unlocked) {
    server_.clearFaults();
    server_.injectFault({.path = "/v1/study/achievements",
        .status = 200,
        .body = R"({"achievements": [)" + unlocked + "]}"});
    learner_->app->router.go("/settings");
    learner_->press("settings-achievements");
    QVERIFY(learner_->sees("achievements-hero-count"));
}

void TestAchievementList::showsUnlockedAndProgress() {
    open("");
    QCOMPARE(learner_->textOf("achievements-hero-count"), "0 / 22");
    QCOMPARE(line("first_quiz"), "Complete your first quiz session");
    QCOMPARE(progress("words_50"), 1);
    QCOMPARE(progress("words_100"), 0.73);
    QCOMPARE(progress("daily_goal_streak_7"), -1);
    QCOMPARE(progress("first_quiz"), -1);

    open(
        R"({"id": "1", "type": "words_50", "unlockedAt": "2026-03-06T15:30:00Z"}, {"id": "words_100", "type": "of a later version", "unlockedAt": "2026-03-06T15:30:00Z"})");
    QCOMPARE(learner_->textOf("achievements-hero-count"), "2 / 22");
    // half past midnight belongs to the study day before
    QCOMPARE(line("words_50"), "Unlocked · 2026.03.06");
    QCOMPARE(progress("words_50"), -1);
    QCOMPARE(progress("words_100"), 0.73);
}

QTEST_MAIN(TestAchievementList)
#include "test_achievement_list.moc"
