#include "config/preferences.h"
#include "core/http/fake_http.h"
#include "core/router.h"
#include "data/api/study_cards.h"
#include "gallery.h"
#include "domain/quiz/example_quiz_card.h"
#include "features/quiz/quiz_report.h"
#include "kanji_lookup.h"
#include "kit.h"
#include "native/host_channels.h"
#include "native/secure_store.h"
#include "report_form.h"
#include "write_as_object.h"
#include <QBuffer>
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QPainter>
#include <QQuickWindow>
#include <QTemporaryDir>
#include <QTimer>

/// Renders each page in both themes and languages.
static void drawPictures(const QDir &folder, double textScale, App &app, Gallery &gallery,
    QQuickItem &frame, QQuickWindow &window) {
    app.kit.appearance.setSystem({.reducedMotion = true, .textScale = textScale});
    gallery.showBare();
    folder.mkpath(".");
    for (const QString &page : gallery.state().pages) {
        gallery.show(page);
        for (const auto mode : {Appearance::Light, Appearance::Dark}) {
            for (const bool english : {false, true}) {
                app.kit.appearance.setMode(mode);
                gallery.speak(english);
                QEventLoop settling;
                QTimer::singleShot(60, &settling, &QEventLoop::quit);
                settling.exec();
                window.resize(int(frame.implicitWidth()), int(frame.implicitHeight()));
                app.view()->setSize(window.size());
                const QString name = QString("%1-%2-%3.png")
                                         .arg(page, mode == Appearance::Dark ? "dark" : "light",
                                             english ? "en" : "ko");
                window.grabWindow().save(folder.filePath(name));
            }
        }
    }
}

/// Serves one photo.
static HttpResponse answerOf(const HttpRequest &request) {
    if (!request.path.endsWith("/avatars/photo")) throw HttpFailure(HttpResponse{404});
    QImage photo(300, 400, QImage::Format_RGB32);
    QPainter painter(&photo);
    QLinearGradient dusk(0, 0, 0, 400);
    dusk.setStops(
        {{0, "#35507a"}, {0.5, "#e9a178"}, {0.55, "#f6d9a8"}, {0.56, "#3b4a4f"}, {1, "#1d2629"}});
    painter.fillRect(photo.rect(), dusk);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor("#fff3d6"));
    painter.drawEllipse(QPoint(190, 180), 32, 32);
    HttpResponse answer{200};
    QBuffer file(&answer.body);
    photo.save(&file, "PNG");
    return answer;
}

int main(int argc, char *argv[]) {
    QGuiApplication program(argc, argv);
    QCommandLineParser options;
    options.addHelpOption();
    options.addOption({"pictures",
        "Draws each page in both themes and languages into <folder>, and ends.", "folder"});
    options.addOption({"text", "How large the text is: 1 to 2.", "scale", "1"});
    options.process(program);

    writeAsObject<WordResponse, KanjiCardState, ExampleSentence, ExampleQuizCard, ExampleSnapshot,
        WritingSnapshot, QuizHistoryCardResponse, QuizSessionReportStats, ReportQuestion>();
    QTemporaryDir home;
    const auto server = std::make_shared<FakeHttp>();
    server->answer = answerOf;
    App app({.preferences = std::make_shared<Preferences>(home.path()),
        .secrets = std::make_shared<MemoryStore>(),
        .web = server,
        .host = std::make_shared<HostChannels>(),
        .server = "http://localhost",
        .folder = home.path(),
        .version = "1.0.0"});
    bool complaints = false;
    QObject::connect(qmlEngine(app.view()), &QQmlEngine::warnings, [&] { complaints = true; });
    while (app.router.location() != "/login")
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);

    auto model = std::make_unique<Gallery>(app.texts);
    Gallery &gallery = *model;
    app.router.ask("Gallery/frame/GalleryFrame", {}, std::move(model)).detach();
    QQuickItem &frame = *app.router.root()->top()->item();
    QQuickWindow window;
    window.resize(1120, 820);
    app.view()->setParentItem(window.contentItem());
    app.view()->setSize(window.size());
    QObject::connect(
        &window, &QQuickWindow::widthChanged, [&] { app.view()->setWidth(window.width()); });
    QObject::connect(
        &window, &QQuickWindow::heightChanged, [&] { app.view()->setHeight(window.height()); });
    window.show();
    window.requestActivate();

    if (!options.isSet("pictures")) return program.exec();
    drawPictures(
        options.value("pictures"), options.value("text").toDouble(), app, gallery, frame, window);
    return complaints;
}
