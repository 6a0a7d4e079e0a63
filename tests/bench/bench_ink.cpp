// Handwriting: displaying the next point after 300 strokes, compared with an empty canvas, and
// undoing a stroke.
#include "kit.h"
#include "l10n/texts.h"
#include "measure.h"
#include "writing_canvas_controller.h"
#include <QGuiApplication>

class Bench {
public:
    Bench() : kit_(engine_) {
        engine_.provide(texts_);
        QQmlComponent component(&engine_);
        component.setData(
            "import Quelta.Writing\nWritingCanvas { width: 600; height: 440; traceText: "
            "'勉強する'; controller: WritingCanvasController { } }",
            QUrl("canvas.qml"));
        canvas_.reset(qobject_cast<QQuickItem *>(component.create()));
        if (!canvas_) qFatal("%s", qPrintable(component.errorString()));
        ink_ = canvas_->property("controller").value<WritingCanvasController *>();
        canvas_->setParentItem(window_.contentItem());
        window_.resize(600, 440);
        window_.show();
        QObject::connect(
            &window_, &QQuickWindow::beforeSynchronizing, [this] { drawingBegin_ = threadTime(); });
        QObject::connect(&window_, &QQuickWindow::frameSwapped,
            [this] { drawing_ = threadTime() - drawingBegin_; });
        timeOf([] {});
    }

    /// Milliseconds to handle a point and draw the next frame.
    double point() {
        std::vector<double> times;
        send(QEvent::MouseButtonPress, 0);
        for (int i = 1; i <= 200; ++i) times.push_back(timeOf([&] { send(QEvent::MouseMove, i); }));
        send(QEvent::MouseButtonRelease, 200);
        return median(times);
    }
    double undo() {
        double best = 1e9;
        for (int i = 0; i < 5; ++i) best = std::min(best, timeOf([this] { ink_->undo(); }));
        return best;
    }
    void write(int strokes) {
        for (int i = 0; i < strokes; ++i) {
            ink_->beginStroke({double(i * 37 % 560), double(i * 53 % 400)});
            for (int j = 1; j < 50; ++j)
                ink_->extendStroke(
                    {double(i * 37 % 560 + j), i * 53 % 400 + 20 * std::sin(j / 8.0)});
        }
    }

private:
    double timeOf(const std::function<void()> &change) {
        const double begin = threadTime();
        change();
        const double taken = threadTime() - begin;
        drawing_ = 0;
        window_.update();
        while (!drawing_) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        return taken + drawing_;
    }
    void send(QEvent::Type type, int i) {
        const QPointF at(100 + 2 * i, 200 + 100 * std::sin(i / 20.0));
        QMouseEvent event(type, at, at, type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
            type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, {});
        QCoreApplication::sendEvent(&window_, &event);
    }

    AppEngine engine_;
    Texts texts_;
    Kit kit_;
    QQuickWindow window_;
    std::unique_ptr<QQuickItem> canvas_;
    WritingCanvasController *ink_;
    double drawingBegin_ = 0, drawing_ = 0;
};

int main(int argc, char *argv[]) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication program(argc, argv);
    Bench bench;
    const double first = bench.point();
    bench.write(300);
    const double late = bench.point(), undo = bench.undo();
    const Measurement page = pageOfText();
    compare({"Drawing a point after 300 strokes", late}, {"on an empty canvas", first}, 1.3);
    compare({"Drawing a point after 300 strokes", late}, page, 0.4);
    compare({"Undoing one of 300 strokes", undo}, page, 3);
}
