#include "ui/cards/cards.h"
#include "viewer.h"
#include "writing_canvas_controller.h"
#include "writing_stroke_painter.h"
#include <QRandomGenerator>

/// Recognizes nothing, and counts downloads of its model.
struct FakeRecognizer : HandwritingRecognizer {
    Task<bool> isModelReady() override { co_return false; }
    Task<HandwritingResult> recognize(QList<InkStroke>) override {
        co_return HandwritingUnsupported();
    }
    Task<bool> downloadModel() override {
        ++downloads;
        co_return works;
    }
    int downloads = 0;
    bool works = false;
};

class TestWriting : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void recordsEachEvent();
    void acceptsTouch();
    void incrementalPaintingMatchesFull_data();
    void incrementalPaintingMatchesFull();
    void clearsRemovedTiles();
    void showsStrokes();
    void resizingKeepsStrokes();
    void undoWithoutStrokesDoesNothing();
    void countsWriting_data();
    void countsWriting();
    void reportsFailedCount();
    void recognizesWithoutDownload();
    void downloadsModelOnRequest();
    void cleanupTestCase() { viewer.reset(); }

private:
    void showCanvas() {
        viewer->show(
            "Flickable { width: 300; height: 300; contentHeight: 900; WritingCanvas { width: 300; "
            "height: 300; controller: WritingCanvasController { objectName: 'ink' } } }");
        ink = viewer->find("writing-canvas")
                  ->property("controller")
                  .value<WritingCanvasController *>();
    }
    void mouse(QEvent::Type type, QPointF at, quint64 time) {
        const auto button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, at, at, button,
            type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, {});
        event.setTimestamp(time);
        QCoreApplication::sendEvent(&viewer->window, &event);
    }
    void openSheet() {
        viewer->show("WritingPracticeButton { objectName: 'practice'; term: '木'; reading: 'き' }");
        viewer->press("practice");
        QVERIFY(viewer->sees("writing-done"));
    }
    size_t counted() { return server.requests("POST", "/v1/study/daily-stats/writing").size(); }
    bool canFinish() { return viewer->find("writing-done")->isEnabled(); }

    DevServer server;
    std::unique_ptr<Viewer> viewer;
    WritingCanvasController *ink = nullptr;
};

void TestWriting::initTestCase() { viewer = std::make_unique<Viewer>(server); }

void TestWriting::init() {
    failOnWarnings();
    viewer->app->router.go("/game-ocr");
    viewer->app->kit.notices.dismiss();
}

void TestWriting::recordsEachEvent() {
    showCanvas();
    const QPointF corner = viewer->find("writing-canvas")->mapToScene({0, 0});
    mouse(QEvent::MouseButtonPress, corner + QPointF(10.5, 20), 1234);
    mouse(QEvent::MouseMove, corner + QPointF(10.5, 20.25), 1235);
    // the page below must not scroll
    mouse(QEvent::MouseMove, corner + QPointF(11, 200), 1250);
    // the stroke continues outside of the canvas
    mouse(QEvent::MouseMove, corner + QPointF(-40, 250), 1260);
    mouse(QEvent::MouseButtonRelease, corner + QPointF(-40, 250), 1270);
    mouse(QEvent::MouseMove, corner + QPointF(50, 50), 1280);
    mouse(QEvent::MouseButtonPress, corner + QPointF(60, 60), 1300);
    mouse(QEvent::MouseButtonRelease, corner + QPointF(60, 60), 1310);
    QCOMPARE(ink->strokes(),
        (QList<InkStroke>{
            {{{10.5, 20, 1234}, {10.5, 20.25, 1235}, {11, 200, 1250}, {-40, 250, 1260}}},
            {{{60, 60, 1300}}}}));
}

void TestWriting::acceptsTouch() {
    showCanvas();
    const QPoint corner = viewer->find("writing-canvas")->mapToScene({0, 0}).toPoint();
    const auto device = std::unique_ptr<QPointingDevice>(QTest::createTouchDevice());
    const auto touch = [&](auto change) {
        auto event = QTest::touchEvent(&viewer->window, device.get());
        change(event);
        event.commit();
        viewer->window.grabWindow();
    };
    touch([&](auto &event) { event.press(0, corner + QPoint(10, 10)); });
    touch([&](auto &event) { event.move(0, corner + QPoint(20, 100)); });
    touch([&](auto &event) { event.stationary(0).press(1, corner + QPoint(200, 10)); });
    touch([&](auto &event) { event.move(0, corner + QPoint(30, 200)).stationary(1); });
    touch([&](auto &event) {
        event.release(0, corner + QPoint(30, 200)).release(1, corner + QPoint(200, 10));
    });
    QList<QList<QPointF>> places;
    for (const InkStroke &stroke : ink->strokes()) {
        places.append(QList<QPointF>());
        for (const InkPoint &point : stroke.points) places.last() += QPointF(point.x, point.y);
    }
    QCOMPARE(places, (QList<QList<QPointF>>{{{10, 10}, {20, 100}}, {{200, 10}, {30, 200}}}));
}

void TestWriting::incrementalPaintingMatchesFull_data() {
    QTest::addColumn<double>("scale");
    QTest::newRow("scale 1") << 1.0;
    QTest::newRow("scale 1.5") << 1.5;
    QTest::newRow("scale 2") << 2.0;
}

void TestWriting::incrementalPaintingMatchesFull() {
    QFETCH(double, scale);
    const WritingPaper paper{{400, 300}, 11, "#3D5A80", scale};
    WritingStrokePainter bit, whole;
    bit.paint(paper, {});
    QList<InkStroke> strokes;
    QRandomGenerator random(7);
    const auto anywhere = [&] {
        return InkPoint{random.bounded(440.0) - 20, random.bounded(340.0) - 20};
    };
    for (int i = 0; i < 30; ++i) {
        strokes.append({{anywhere()}});
        bit.paintNewest(strokes);
        for (int points = i % 5; points > 0; --points) {
            strokes.last().points += anywhere();
            bit.paintNewest(strokes);
        }
    }
    whole.paint(paper, strokes);
    QCOMPARE(bit.tiles().size(), whole.tiles().size());
    for (auto tile = whole.tiles().begin(); tile != whole.tiles().end(); ++tile)
        QCOMPARE(bit.tiles()[tile.key()], *tile);
    QCOMPARE(qAlpha(whole.tiles()[{0, 0}].pixel(0, 0)), 0);  // rounded corner
}

void TestWriting::clearsRemovedTiles() {
    WritingStrokePainter painter;
    painter.paint({{400, 300}, 11, "#3D5A80"}, {{{{390, 150}}}});
    painter.paint({{200, 150}, 11, "#3D5A80"}, {});
    QImage empty(WritingStrokePainter::tileSize, WritingStrokePainter::tileSize,
        QImage::Format_ARGB32_Premultiplied);
    empty.fill(0);
    QVERIFY(!painter.tiles().isEmpty());
    for (const QImage &tile : painter.tiles()) QCOMPARE(tile, empty);
}

void TestWriting::showsStrokes() {
    showCanvas();
    const QPoint corner = viewer->find("writing-canvas")->mapToScene({0, 0}).toPoint();
    /// Height of the ink at a position, in pixels.
    const auto thickness = [&](int x, int y) {
        const QImage picture =
            viewer->window.grabWindow().copy(corner.x() + x, corner.y() + y - 10, 1, 20);
        double ink = 0;
        for (int i = 0; i < 20; ++i) ink += (255 - qGray(picture.pixel(0, i))) / 245.0;
        return ink;
    };
    const auto near = [](double found, double wanted) { return std::abs(found - wanted) < 0.3; };
    ink->beginStroke({50.5, 50});
    QVERIFY2(near(thickness(50, 50), 5.6), qPrintable(QString::number(thickness(50, 50))));
    ink->extendStroke({250, 50});
    for (const int x : {50, 150, 249})
        QVERIFY2(near(thickness(x, 50), 3.5), qPrintable(QString::number(thickness(x, 50))));
    ink->beginStroke({50.5, 100});
    ink->undo();
    QCOMPARE(thickness(50, 100), 0);
    QVERIFY(near(thickness(150, 50), 3.5));
    viewer->app->kit.appearance.setMode(Appearance::Dark);
    QVERIFY(thickness(150, 50) < thickness(150, 100) - 3);  // light ink on a dark background
    viewer->app->kit.appearance.setMode(Appearance::Light);
    ink->clear();
    QCOMPARE(thickness(150, 50), 0);
}

void TestWriting::resizingKeepsStrokes() {
    showCanvas();
    QQuickItem *surface = viewer->find("writing-canvas"), *canvas = surface->parentItem();
    const QPoint corner = surface->mapToScene({0, 0}).toPoint();
    const auto inked = [&](int x, int y) {
        return qGray(viewer->window.grabWindow().pixel(corner + QPoint(x, y))) < 128;
    };
    const auto dot = [&](int x, int y) {
        mouse(QEvent::MouseButtonPress, corner + QPoint(x, y), 1);
        mouse(QEvent::MouseButtonRelease, corner + QPoint(x, y), 2);
    };
    dot(288, 150);
    canvas->setProperty("traceText", "一");
    const auto traced = [&] {
        const QQuickItem *trace = canvas->childItems()[0];
        return trace->mapRectToScene(trace->boundingRect()).width();
    };
    const double before = traced();
    canvas->setSize({152, 202});  // half the width inside its frame
    QVERIFY(inked(145, 100) && !inked(145, 150));
    QVERIFY(std::abs(traced() / before - 0.5) < 0.01);  // the guide scales with the ink
    dot(10, 100);
    canvas->setSize({300, 300});
    QVERIFY(inked(288, 150) && inked(19, 149));
}

void TestWriting::undoWithoutStrokesDoesNothing() {
    WritingCanvasController canvas;
    QSignalSpy changes(&canvas, &WritingCanvasController::changed);
    canvas.undo();
    canvas.clear();
    canvas.extendStroke({1, 1});  // the stroke was undone during the movement
    QCOMPARE(changes.size(), 0);
    canvas.beginStroke({1, 1});
    canvas.beginStroke({2, 2});
    canvas.undo();
    QCOMPARE(canvas.strokes(), (QList<InkStroke>{{{{1, 1}}}}));
    QCOMPARE(changes.size(), 3);
}

void TestWriting::countsWriting_data() {
    QTest::addColumn<std::function<void(Viewer &)>>("close");
    QTest::addColumn<int>("counts");
    const auto row = [](const char *name, std::function<void(Viewer &)> close, int counts) {
        QTest::newRow(name) << close << counts;
    };
    row(
        "done, pressed twice",
        [](Viewer &viewer) {
            const QPointF button = viewer.find("writing-done")->mapToScene({20, 20});
            viewer.pressAt(button);
            viewer.pressAt(button);
        },
        1);
    row("cancel", [](Viewer &viewer) { viewer.press("writing-cancel"); }, 0);
    row("Escape", [](Viewer &viewer) { viewer.pressKey(Qt::Key_Escape); }, 0);
    row("a press beside it", [](Viewer &viewer) { viewer.pressAt({20, 20}); }, 0);
}

void TestWriting::countsWriting() {
    QFETCH(std::function<void(Viewer &)>, close);
    QFETCH(int, counts);
    const size_t before = counted();
    openSheet();
    QVERIFY(!canFinish());
    viewer->press("writing-canvas");
    QVERIFY(canFinish());
    viewer->press("writing-undo");
    QVERIFY(!canFinish());
    viewer->press("writing-canvas");
    close(*viewer);
    QTRY_VERIFY(!viewer->find("writing-done"));
    QCOMPARE(viewer->location(), "/game-ocr");
    QTRY_COMPARE(counted(), before + counts);
    QTest::qWait(50);
    QCOMPARE(counted(), before + counts);
}

void TestWriting::reportsFailedCount() {
    server.injectFault({.path = "/v1/study/daily-stats/writing", .status = 500});
    openSheet();
    viewer->press("writing-canvas");
    viewer->press("writing-done");
    QTRY_COMPARE(viewer->app->kit.notices.text(), "Failed to save writing record");
    server.clearFaults();
}

void TestWriting::recognizesWithoutDownload() {
    QVERIFY(viewer->app->cards->handwriting.state().ready);
}

void TestWriting::downloadsModelOnRequest() {
    FakeRecognizer recognizer;
    HandwritingModelReady model(recognizer);
    AppEngine::of(viewer->app->view()).provide(model);
    viewer->show("HandwritingModelGate { width: 400; height: 400 }");

    viewer->press("handwriting-model-download");
    viewer->press("quelta-confirm-cancel");
    QVERIFY(viewer->sees("handwriting-model-download"));
    QCOMPARE(recognizer.downloads, 0);

    viewer->press("handwriting-model-download");
    viewer->press("quelta-confirm-accept");
    QVERIFY(viewer->sees("handwriting-model-retry"));
    QVERIFY(!model.state().ready);

    recognizer.works = true;
    viewer->press("handwriting-model-retry");
    viewer->press("quelta-confirm-accept");
    QTRY_VERIFY(model.state().ready);
    QCOMPARE(recognizer.downloads, 2);
    viewer->shown.reset();
    AppEngine::of(viewer->app->view()).provide(viewer->app->cards->handwriting);
}

QTEST_MAIN(TestWriting)
#include "test_writing.moc"
