// How long each update of a streaming reply of 4,000 characters blocks the UI thread, without
// drawing.
#include "features/assistant/replies/reply_text.h"
#include "kit.h"
#include "l10n/texts.h"
#include "measure.h"
#include "tests/features/assistant/replies/long_reply.h"
#include <QGuiApplication>

int main(int argc, char *argv[]) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication program(argc, argv);
    AppEngine engine;
    Texts texts;
    engine.provide(texts);
    Kit kit(engine);
    QQmlComponent component(&engine);
    component.setData(
        "import Quelta.Assistant\nReply { width: 600; growing: true }", QUrl("reply.qml"));
    const std::unique_ptr<QQuickItem> reply(qobject_cast<QQuickItem *>(component.create()));
    if (!reply) qFatal("%s", qPrintable(component.errorString()));
    QQuickWindow window;
    window.resize(640, 800);
    reply->setParentItem(window.contentItem());
    window.show();

    QString text;
    while (text.size() < 4000) text += longReply + "\n\n";
    reply->setProperty("text", text.left(3000));
    window.grabWindow();
    std::vector<double> times;
    for (int length = 3010; length <= 4000; length += 10) {
        const double begin = threadTime();
        reply->setProperty("text", text.left(length));
        reply->ensurePolished();
        times.push_back(threadTime() - begin);
        window.grabWindow();
    }
    compare({"Adding to a reply of 4,000 characters", median(times)}, pageOfText(), 0.5);
}
