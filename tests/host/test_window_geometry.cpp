/*
 * Opens windows on simulated or default screens and checks where they end up and how large they
 * are. The first tests go through WindowGeometryKeeper, which stores the geometry as JSON under
 * "window_place" and restores it in the next window. The later ones resize MainWindow by changing
 * the scale or the set of screens. Sizes often settle only after some events, hence the QTRY
 * macros.
 */
#include "config/preferences.h"
#include "host/main_window.h"
#include "screen_layout.h"
#include <QTemporaryDir>
#include <QtTest>

class TestWindowGeometry : public QObject {
    Q_OBJECT
    QTemporaryDir folder_;
    // Has to follow folder_, whose path it needs when it is initialised. All tests of the class
    // share it, so each row of staysOnScreen writes its own value first.
    Preferences preferences_{folder_.path()};

private slots:
    void restoresGeometry();
    void staysOnScreen_data();
    void staysOnScreen();
    void contentFollowsTextSize();
    void fitsBetweenPanels();
};

struct Opened : QWindow {
    explicit Opened(Preferences &preferences) {
        setMinimumSize({300, 200});
        resize(400, 300);
        // Comes after the sizes are set and before the window is shown: 400 x 300 remains if
        // nothing usable is stored, and a stored width of 10 is raised to the minimum of 300.
        place.emplace(*this, preferences);
        setVisible(true);
    }
    // Optional, so that it can be made in the constructor's body, after the sizes. As a member it
    // is destroyed before the QWindow it refers to.
    std::optional<WindowGeometryKeeper> place;
};

void TestWindowGeometry::restoresGeometry() {
    const QRect chosen(50, 60, 500, 350);
    {
        Opened window(preferences_);
        // Nothing is stored yet, so the window keeps its own size.
        QCOMPARE(window.size(), QSize(400, 300));
        window.setGeometry(chosen);
        window.close();
    }
    {
        Opened window(preferences_);
        QCOMPARE(window.geometry(), chosen);
        window.setWindowStates(Qt::WindowMaximized);
        // without closing it, as in a shutdown
        QTRY_VERIFY(preferences_.text("window_place")->contains("true"));
    }
    // While maximised, the stored width is still the 500 chosen before, not that of the screen.
    QVERIFY(preferences_.text("window_place")->contains("500"));  // the normal geometry
    QCOMPARE(Opened(preferences_).windowStates(), Qt::WindowMaximized);
}

void TestWindowGeometry::staysOnScreen_data() {
    QTest::addColumn<QString>("kept");
    QTest::addColumn<QSize>("size");
    const auto row = [](const char *name, QRect kept, QSize size) {
        QTest::newRow(name) << QString(
                                   R"({"x":%1,"y":%2,"width":%3,"height":%4,"maximised":false})")
                                   .arg(kept.x())
                                   .arg(kept.y())
                                   .arg(kept.width())
                                   .arg(kept.height())
                            << size;
    };
    // Only the position is corrected here and in the next row; a size that fits is kept.
    row("on a screen that has gone", {5000, 60, 500, 350}, {500, 350});
    row("partly outside", {-200, 60, 500, 350}, {500, 350});
    row("smaller than a window may be", {50, 60, 10, 350}, {300, 350});
    row("larger than the screen", {0, 0, 5000, 5000},
        QGuiApplication::primaryScreen()->availableSize() - QSize(0, 40));
    // Valid JSON, but an array instead of an object, so the default size remains.
    QTest::newRow("unreadable") << "[]" << QSize(400, 300);
}

void TestWindowGeometry::staysOnScreen() {
    QFETCH(QString, kept);
    preferences_.setText("window_place", kept).detach();
    const Opened window(preferences_);
    QTEST(window.size(), "size");
    QVERIFY(window.screen()->availableGeometry().contains(window.position()));
}

/// Desktops enlarge all programs with the text size.
void TestWindowGeometry::contentFollowsTextSize() {
    arrange({{"screen", 0, 0, 1920, 1080}});
    // Declared before the window and so destroyed after it.
    QQuickItem view;
    MainWindow window(&view);
    window.setVisible(true);
    const QSignalSpy widths(&window, &QWindow::widthChanged);
    for (const double scale : {1.5, 1.0}) {
        arrange({{"screen", 0, 0, 1920, 1080, scale}});
        QCOMPARE(window.devicePixelRatio(), scale);
        QTRY_COMPARE(view.size(), window.size());
        QCOMPARE(window.contentItem()->size(), window.size());
        // The last signal has to carry the final width, or bindings to it would keep an outdated
        // one.
        QCOMPARE(widths.last()[0], window.width());
    }
}

void TestWindowGeometry::fitsBetweenPanels() {
    const TestScreen laptop{"laptop", 0, 0, 1280, 720}, beside{"beside", 1280, 0, 1920, 1080};
    // 1210 x 645. A size fits if boundedTo(room) leaves it as it is.
    const QSize room(1280 - 70, 720 - 35 - 40);  // panels at the left and at the top, title bar
    arrange({laptop, beside});
    QQuickItem view;
    MainWindow window(&view);
    window.setVisible(true);
    window.setPosition(0, 40);
    QTRY_COMPARE(window.size().boundedTo(room), window.size());
    QCOMPARE(window.minimumSize().boundedTo(room), window.minimumSize());

    window.setGeometry(1400, 40, 1500, 900);
    // On the larger screen the minimum grows to a height of 680, more than the 645 allowed on the
    // laptop.
    QTRY_COMPARE(window.minimumSize(), QSize(960, 680));
    arrange({laptop});
    // Of 1500 x 900, the width is cut to the screen's 1280 and the height to 680, which leaves 40
    // for the title bar.
    QTRY_COMPARE(window.size(), QSize(1280, 720 - 40));
    QVERIFY(window.x() < 10);  // beside its frame
}

QTEST_MAIN(TestWindowGeometry)
#include "test_window_geometry.moc"
