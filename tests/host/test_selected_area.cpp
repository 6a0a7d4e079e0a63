/*
 * Rearranges simulated screens with arrange() and checks whether SelectedArea still offers the
 * area that was selected before. An area tied to no game is lost with its screen layout, while one
 * with a game window follows that game. Most checks are made twice: on the object that lived
 * through the change and on a second one, opened afterwards on the same Preferences as if after a
 * restart. Tests share no state, since each has its own temporary folder, and each arranges the
 * screens before it selects or opens anything.
 */
#include "host/screen/selected_area.h"
#include "host/screen/screens.h"
#include "screen_layout.h"
#include <QTemporaryDir>
#include <QtTest>

/// Restoring the selected area after changes of the screen layout.
class TestSelectedArea : public QObject {
    Q_OBJECT
private slots:
    void isValidWhileScreenLayoutIsSame_data();
    void isValidWhileScreenLayoutIsSame();
    void followsItsGameToAnotherScreen();
    void belongsToItsLearner();
    void readsThatOfEarlierVersions();
};

// The screens touch at x = 1280, so the area at x 1400 to 2300 and y 500 to 700 lies wholly on the
// second one.
static const TestScreen laptop{"laptop", 0, 0, 1280, 800}, beside{"beside", 1280, 0, 1920, 1080};

void TestSelectedArea::isValidWhileScreenLayoutIsSame_data() {
    QTest::addColumn<QList<TestScreen>>("changed");
    QTest::addColumn<bool>("holds");
    QTest::newRow("unplugged") << QList<TestScreen>{laptop} << false;
    // The screen now ends at x = 2080 and y = 600, but the area reaches 2300 and 700.
    QTest::newRow("a game wants fewer pixels")
        << QList<TestScreen>{laptop, {"beside", 1280, 0, 800, 600}} << false;
    // The two screens still cover every point of the area, but other parts of them lie there now.
    // Being covered is therefore not enough to hold.
    QTest::newRow("put to the left")
        << QList<TestScreen>{{"laptop", 1920, 0, 1280, 800}, {"beside", 0, 0, 1920, 1080}} << false;
    QTest::newRow("only the other one changes")
        << QList<TestScreen>{{"laptop", 0, 0, 800, 600}, beside} << true;
}

void TestSelectedArea::isValidWhileScreenLayoutIsSame() {
    QFETCH(QList<TestScreen>, changed);
    QFETCH(bool, holds);
    arrange({laptop, beside});
    QTemporaryDir folder;
    Preferences preferences(folder.path());
    SelectedArea area(preferences);
    QSignalSpy lost(&area, &SelectedArea::lost), found(&area, &SelectedArea::found);
    const GameOcrRegion chosen{1400, 500, 900, 200};
    area.select(chosen);
    QCOMPARE(area.region(), chosen);

    arrange(changed);
    QCOMPARE(area.region().has_value(), holds);
    QCOMPARE(lost.size(), holds ? 0 : 1);
    // Reads what the first object stored, though that was selected without a call of open().
    SelectedArea afterRestart(preferences);
    afterRestart.open("minji");
    QCOMPARE(afterRestart.region().has_value(), holds);

    // A lost area is only set aside. When its layout returns, both objects offer it again, the
    // second one without another open().
    arrange({laptop, beside});
    QCOMPARE(area.region(), chosen);
    QCOMPARE(found.size(), holds ? 0 : 1);
    QCOMPARE(afterRestart.region(), chosen);
}

/// The area is a part of its window, which is in view on the other screen.
void TestSelectedArea::followsItsGameToAnotherScreen() {
    arrange({laptop, beside});
    QTemporaryDir folder;
    Preferences preferences(folder.path());
    SelectedArea area(preferences);
    QSignalSpy lost(&area, &SelectedArea::lost);
    const GameOcrRegion chosen{1400, 500, 900, 200};
    // The window spans x 1300 to 2580 and y 100 to 820 and so encloses the area. Without it, the
    // same change loses the area, as in the row "unplugged".
    area.select(chosen, {.program = "game", .place = {1300, 100, 1280, 720}});
    arrange({laptop});
    QCOMPARE(lost.size(), 0);
    SelectedArea afterRestart(preferences);
    afterRestart.open("minji");
    for (const SelectedArea *each : {&area, &afterRestart}) {
        QCOMPARE(each->region(), chosen);
        QCOMPARE(each->pixels(), chosen.rect());
        QCOMPARE(each->game().place, QRect(1300, 100, 1280, 720));
    }
}

/// It may show something private.
void TestSelectedArea::belongsToItsLearner() {
    arrange({laptop});
    QTemporaryDir folder;
    Preferences preferences(folder.path());
    SelectedArea area(preferences);
    const GameOcrRegion ofMinji{100, 500, 900, 200}, ofJun{0, 0, 300, 200};
    area.open("minji");
    area.select(ofMinji, {.program = "game", .title = "Minji's diary"});
    // Switching the learner has to clear the region and the game together, or the title of one
    // learner's window would stay with the next.
    area.open("jun");
    QVERIFY(!area.region() && area.game().program.isEmpty());
    // Gives the second learner an area too, so that one stored over the other would show below.
    area.select(ofJun);
    area.open("minji");
    QCOMPARE(area.region(), ofMinji);
    QCOMPARE(area.game().program, "game");
}

/// They stored a list.
void TestSelectedArea::readsThatOfEarlierVersions() {
    arrange({laptop});
    QTemporaryDir folder;
    Preferences preferences(folder.path());
    // By the values expected below, the order is: region, an empty entry, program, place, title,
    // latest place, latest title, content and pixels. Each rectangle takes four entries.
    preferences
        .setList("gameOcr.captureRegion.v1:minji",
            {"100", "500", "900", "200", "", "game", "10", "20", "1000", "700", "Stage 1", "30",
                "40", "1000", "700", "Stage 2", "0", "0", "1000", "680", "200", "1000", "1800",
                "400"})
        .detach();
    SelectedArea area(preferences);
    area.open("minji");
    QCOMPARE(area.region(), (GameOcrRegion{100, 500, 900, 200}));
    // Every number is twice that of the region, so mixing up the two rectangles would show.
    QCOMPARE(area.pixels(), QRect(200, 1000, 1800, 400));
    const GameWindow game{.program = "game",
        .title = "Stage 1",
        .place = {10, 20, 1000, 700},
        .latestTitle = "Stage 2",
        .latestPlace = {30, 40, 1000, 700},
        .content = {0, 0, 1000, 680}};
    QVERIFY(area.game() == game);
}

QTEST_MAIN(TestSelectedArea)
#include "test_selected_area.moc"
