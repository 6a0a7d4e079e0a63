#include "data/local/onboarding_seen.h"
#include "data/local/survey_dismissals.h"
#include <QTemporaryDir>
#include <QtTest>

class TestSmallStores : public QObject {
    Q_OBJECT
    QTemporaryDir folder_;

private slots:
    void showsWelcomeOncePerLearner();
    void migratesWelcomeFlagToFirstLearner();
    void suppressesSurveyForHalfADay_data();
    void suppressesSurveyForHalfADay();
};

void TestSmallStores::showsWelcomeOncePerLearner() {
    Preferences preferences(folder_.filePath("each"));
    OnboardingSeen ann(preferences, "ann");
    QVERIFY(!ann.seen());
    ann.markSeen();
    QVERIFY(ann.seen());
    QVERIFY(OnboardingSeen(preferences, "ann").seen());
    QVERIFY(!OnboardingSeen(preferences, "bea").seen());
}

void TestSmallStores::migratesWelcomeFlagToFirstLearner() {
    Preferences preferences(folder_.filePath("device"));
    preferences.setFlag("quelta_welcome_seen", true).detach();
    QVERIFY(OnboardingSeen(preferences, "ann").seen());
    QVERIFY(!OnboardingSeen(preferences, "bea").seen());
    QCOMPARE(preferences.keys(""), QStringList("quelta_welcome_seen_ann"));
}

void TestSmallStores::suppressesSurveyForHalfADay_data() {
    QTest::addColumn<QString>("stored");
    QTest::addColumn<bool>("suppressed");
    QTest::newRow("never") << "" << false;
    QTest::newRow("unreadable") << "yesterday" << false;
    QTest::newRow("now") << "2026-03-07T20:00:00.000" << true;
    QTest::newRow("11:59") << "2026-03-07T08:00:01" << true;
    QTest::newRow("12:00") << "2026-03-07T08:00:00.000" << false;
    QTest::newRow("microseconds") << "2026-03-07T19:00:00.123456" << true;
    QTest::newRow("future") << "2026-03-07T20:00:01.000" << false;
}

void TestSmallStores::suppressesSurveyForHalfADay() {
    QFETCH(QString, stored);
    const QDateTime now({2026, 3, 7}, {20, 0});
    Preferences preferences(folder_.filePath("survey"));
    preferences.setText("quelta.survey.dismissed.100", stored).detach();
    SurveyDismissals dismissals(preferences);
    QTEST(dismissals.isSuppressed(100, now), "suppressed");
    dismissals.dismiss(1, now).detach();
    QVERIFY(dismissals.isSuppressed(1, now.addSecs(60)) && !dismissals.isSuppressed(10, now));
}

QTEST_GUILESS_MAIN(TestSmallStores)
#include "test_small_stores.moc"
