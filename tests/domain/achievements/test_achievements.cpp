/*
 * Checks that achievement definitions have a title and a description in the default texts, and
 * that progress is worked out from sample statistics. The progress rows are tagged with
 * achievement ids, so a row's tag alone selects the definition to test.
 */
#include "domain/achievements/achievement_defs.h"
#include "l10n/texts.h"
#include <QtTest>

class TestAchievements : public QObject {
    Q_OBJECT
private slots:
    void allHaveTexts();
    void computesProgress_data();
    void computesProgress();
};

void TestAchievements::allHaveTexts() {
    const Texts texts;
    QSet<QString> titles;
    for (const AchievementDef &def : achievementDefs()) {
        const auto title = texts.at("achievements." + def.textKey()),
                   description = texts.at("achievements." + def.textKey() + "Desc");
        QVERIFY2(title && description, qPrintable(def.id));
        titles += *title;
    }
    // The set merges equal titles, so two achievements sharing one lower the count. Adding an
    // achievement means raising this number.
    QCOMPARE(titles.size(), 22);
}

void TestAchievements::computesProgress_data() {
    QTest::addColumn<int>("progress");
    // Progress stops at the goal: 73 mastered words give 50 here, but 73 for the next row.
    QTest::newRow("words_50") << 50;
    QTest::newRow("words_100") << 73;
    QTest::newRow("streak_14") << 9;
    QTest::newRow("reviews_1000") << 640;
    // -1 stands for an achievement that reports no progress value.
    QTest::newRow("daily_goal_streak_7") << -1;
    QTest::newRow("perfect_session") << -1;
}

void TestAchievements::computesProgress() {
    const auto def =
        std::ranges::find(achievementDefs(), QString(QTest::currentDataTag()), &AchievementDef::id);
    QVERIFY(def != achievementDefs().end());
    QTEST(achievementProgress(*def, {.masteredWords = 73, .streakDays = 9, .reviews = 640})
              .value_or(-1),
        "progress");
}

QTEST_GUILESS_MAIN(TestAchievements)
#include "test_achievements.moc"
