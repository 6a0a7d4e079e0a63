#include "async_area.h"
#include "core/http/http.h"
#include "core/waiting.h"
#include "stage.h"

using namespace std::chrono_literals;

/// Loads with a delay, and fails a number of times.
class Slow : public ViewModel {
    Q_OBJECT
public:
    Slow(int milliseconds, int failures = 0) : time_(milliseconds), failures_(failures) {}
    int loads = 0;

private:
    Task<> load(Run) override {
        ++loads;
        co_await pause(*this, time_);
        if (failures_-- > 0) throw HttpFailure(HttpResponse{503});
        finishLoading();
    }
    const std::chrono::milliseconds time_;
    int failures_;
};

struct AreaInWindow : AsyncArea {
    AreaInWindow() { setParentItem(window.contentItem()); }
    QQuickWindow window;
};

class TestAsyncArea : public QObject {
    Q_OBJECT
private slots:
    void delaysPlaceholder_data();
    void delaysPlaceholder();
    void keepsFailureUntilSuccess();
    void reloadsWhenVisible();
    void closingLoadsNothing();
    void hiddenLoadShowsNoPlaceholder();
    void resetsWithoutModel();
    void explainsFailureAndRetries();
    void showsEmptyState();
};

using Stages = QList<AsyncArea::Stage>;

static Stages stagesOf(AsyncArea &area, ViewModel &model) {
    const auto stages = std::make_shared<Stages>();
    QObject::connect(
        &area, &AsyncArea::changed, &area, [&area, stages] { stages->append(area.stage()); });
    area.setOf(&model);
    stages->prepend(area.stage());
    [&] { QTRY_VERIFY(area.stage() == AsyncArea::Content); }();
    stages->erase(std::unique(stages->begin(), stages->end()), stages->end());
    return *stages;
}

void TestAsyncArea::delaysPlaceholder_data() {
    QTest::addColumn<int>("load");
    QTest::addColumn<bool>("placeholder");
    QTest::addColumn<Stages>("stages");
    QTest::addColumn<int>("atLeast");
    QTest::newRow("quick") << 150 << true << Stages{AsyncArea::Nothing, AsyncArea::Content} << 140;
    QTest::newRow("ends while the placeholder is new")
        << 380 << true << Stages{AsyncArea::Nothing, AsyncArea::Placeholder, AsyncArea::Content}
        << 470;
    QTest::newRow("long") << 700 << true
                          << Stages{AsyncArea::Nothing, AsyncArea::Placeholder, AsyncArea::Content}
                          << 660;
    QTest::newRow("no placeholder")
        << 50 << false << Stages{AsyncArea::Indicator, AsyncArea::Content} << 45;
}

void TestAsyncArea::delaysPlaceholder() {
    QFETCH(int, load);
    QFETCH(bool, placeholder);
    QFETCH(int, atLeast);
    Slow model(load);
    AreaInWindow area;
    area.setHasPlaceholder(placeholder);
    QElapsedTimer clock;
    clock.start();
    QTEST(stagesOf(area, model), "stages");
    QVERIFY2(clock.elapsed() >= atLeast, qPrintable(QString::number(clock.elapsed())));
}

void TestAsyncArea::keepsFailureUntilSuccess() {
    Slow model(10, 2);
    AreaInWindow area;
    QString reason;
    connect(&area, &AsyncArea::changed, &area, [&] {
        if (area.stage() == AsyncArea::Failure) reason = area.failure();
    });
    QCOMPARE(stagesOf(area, model),
        (Stages{AsyncArea::Indicator, AsyncArea::Failure, AsyncArea::Content}));
    QCOMPARE(reason, "HTTP 503");
    QCOMPARE(model.loads, 3);
}

void TestAsyncArea::reloadsWhenVisible() {
    Slow model(1);
    AreaInWindow area;
    stagesOf(area, model);
    area.setVisible(false);
    model.refresh();
    QTest::qWait(30);
    QCOMPARE(model.loads, 1);
    area.setVisible(true);
    QTRY_COMPARE(model.loads, 2);
}

/// What was loaded then would be taken for new when the page opens again.
void TestAsyncArea::closingLoadsNothing() {
    Slow model(1);
    Stage stage("Item { Item { AsyncView { objectName: 'area' } } }");
    stagesOf(*qobject_cast<AsyncArea *>(stage.find("area")), model);
    stage.item->setVisible(false);
    model.refresh();
    stage.item.reset();
    QTest::qWait(30);
    QCOMPARE(model.loads, 1);
}

void TestAsyncArea::hiddenLoadShowsNoPlaceholder() {
    Slow model(150);
    AreaInWindow area;
    area.setHasPlaceholder(true);
    area.setOf(&model);
    area.setVisible(false);
    QTest::qWait(350);
    area.setVisible(true);
    QCOMPARE(area.stage(), AsyncArea::Content);
}

void TestAsyncArea::resetsWithoutModel() {
    Slow model(1000);
    AreaInWindow area;
    area.setHasPlaceholder(true);
    area.setOf(&model);
    area.setOf(nullptr);
    QTest::qWait(350);
    QCOMPARE(area.stage(), AsyncArea::Nothing);
}

void TestAsyncArea::explainsFailureAndRetries() {
    Slow model(10, 2);
    Stage stage(
        "AsyncView { width: 600; height: 400; QueltaButton { objectName: 'content'; focus: true } "
        "}");
    auto *area = qobject_cast<AsyncArea *>(stage.item.get());
    area->setOf(&model);
    QTRY_COMPARE(area->stage(), AsyncArea::Failure);
    const QQuickItem *detail = stage.find("async-view-error-detail");
    QVERIFY(!detail->isVisible());
    stage.press("async-view-error-detail-toggle");
    QVERIFY(detail->isVisible());
    QCOMPARE(detail->property("text").toString(), "HTTP 503");

    QTest::keyClick(&stage.window, Qt::Key_Backtab);  // to the button above
    QTest::keyClick(&stage.window, Qt::Key_Space);
    QCOMPARE(area->stage(), AsyncArea::Indicator);
    QTRY_COMPARE(area->stage(), AsyncArea::Failure);
    QVERIFY(!detail->isVisible());

    QTest::keyClick(&stage.window, Qt::Key_Tab);
    QTest::keyClick(&stage.window, Qt::Key_Space);
    QTRY_COMPARE(area->stage(), AsyncArea::Content);
    QVERIFY(stage.find("content")->hasActiveFocus());
}

void TestAsyncArea::showsEmptyState() {
    Slow model(1);
    Stage stage(
        "AsyncView { width: 600; height: 400; Label { objectName: 'content' } emptyState: Label { "
        "objectName: 'nothing' } }");
    stage.item->setProperty("of", QVariant::fromValue<ViewModel *>(&model));
    QTRY_VERIFY(stage.find("content")->isVisible());
    QVERIFY(!stage.find("nothing")->isVisible());
    stage.item->setProperty("empty", true);
    QVERIFY(stage.find("nothing")->isVisible());
    QVERIFY(!stage.find("content")->isVisible());
    model.reload();
    QVERIFY(!stage.find("nothing")->isVisible());  // other parameters may have results
    QTRY_VERIFY(stage.find("nothing")->isVisible());
}

QTEST_MAIN(TestAsyncArea)
#include "test_async_area.moc"
